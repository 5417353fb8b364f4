/*
 * Draws one shopping list and switches its items, buttons and footer by the trip's status. The
 * stored trip first passes through `useTripItemActions`, and the trip that comes out feeds the
 * steps, the header and the dialogs, so they all show the same state. `useTripSteps` drives
 * starting, completing and cancelling, and can open the completion dialog itself. A single
 * `dialog` state ensures that at most one dialog is open.
 */
import { Ban, Pencil, Trash2 } from 'lucide-react';
import { useId, useState } from 'react';
import { type FailingSaves, useFailureText } from '#/api/failureView.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PinnedFooter, type PinnedFooterProps } from '#/ui/page/PinnedFooter.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { formatEuro } from '../amounts.ts';
import { usePrefetchedIngredients } from '../catalog/client.ts';
import { AddRecipeToTripDialog } from './AddRecipeToTripDialog.tsx';
import { AddTripItemDialog } from './AddTripItemDialog.tsx';
import { useBudget } from './client.ts';
import {
  budgetSummary,
  isOpenTrip,
  type ShoppingTrip,
  tripHasPlannedCosts,
  tripPlannedTotal,
  tripShopLabel,
  tripSummaryText,
} from './records.ts';
import styles from './Trip.module.css';
import { TripStatusBadge } from './TripCard.tsx';
import { TripDetailsDialog } from './TripDetailsDialog.tsx';
import { DoneTripItems, PlannedTripItems, ShoppingTripItems } from './TripItems.tsx';
import { CancelTripDialog, CompleteTripDialog, DeleteTripDialog } from './tripQuestions.tsx';
import { useTripItemActions } from './useTripItemActions.ts';
import { useTripSteps } from './useTripSteps.ts';

const changeFailed = 'Could not save this change. Try again.';

type TripDialog = 'item' | 'recipe' | 'details' | 'complete' | 'cancel' | 'delete';

/** A shopping list in all its stages: planned, in the shop, and finished. */
export function Trip({ stored }: { stored: ShoppingTrip }) {
  // Undefined means that no dialog is open.
  const [dialog, setDialog] = useState<TripDialog>();
  const close = () => setDialog(undefined);
  // From here on use `trip`, not `stored`. `rows` serve the two open stages, while a finished trip
  // shows its items from `trip` itself.
  const { trip, rows, failures, allSaved } = useTripItemActions(stored);
  // The steps get `allSaved` from the item changes, which ties the two hooks together: the items
  // have to be set up first. `onItemsOpen` lets a step turn into a question by opening the
  // completion dialog.
  const steps = useTripSteps(trip, { allSaved, onItemsOpen: () => setDialog('complete') });
  const { status } = trip;
  // Turns false as soon as the trip is ending, before its status changes, so that nothing can be
  // added or edited in between. It governs the two add buttons and part of the menu.
  const canChange = isOpenTrip(trip) && !steps.isEnding;
  usePrefetchedIngredients();
  // The completion and cancel dialogs get `steps` themselves, so the page holds back its own
  // failure message while one of them is open.
  const isAsking = dialog === 'complete' || dialog === 'cancel';

  return (
    <>
      <PageHeader
        back={{ to: '/grocery/shopping', label: 'Shopping' }}
        eyebrow={
          <span className={styles.eyebrow}>
            <TripStatusBadge status={status} />
            {[tripShopLabel(trip), trip.notes].filter(Boolean).join(' · ')}
          </span>
        }
        title={trip.name}
        summary={tripSummaryText(trip)}
        actions={
          <>
            {status === 'planned' && (
              <Button disabled={!trip.items.length} {...steps.button('start')}>
                Start shopping
              </Button>
            )}
            <TripMenu
              canChange={canChange}
              onChoose={(chosen) => {
                // Clears the result of the previous step first. Otherwise an old failure, say of
                // starting the trip, would still be in `steps.saving` when the cancel dialog opens
                // with the same steps.
                steps.saving.reset();
                setDialog(chosen);
              }}
            />
          </>
        }
      />
      {!isAsking && (
        <SaveFailure saving={steps.saving} stays>
          That did not work. Try again.
        </SaveFailure>
      )}
      {status === 'completed' && (
        <Notice tone="success">
          Completed. Purchased items went into stock in the pantry; move fridge and freezer food
          from Stock.
        </Notice>
      )}
      <SectionCard
        title={status === 'in_progress' ? 'In the shop' : 'Items'}
        titleId={useId()}
        flush
        action={
          canChange && (
            <div className={styles.additions}>
              <Button variant="ghost" size="sm" onClick={() => setDialog('recipe')}>
                From a recipe
              </Button>
              <Button variant="ghost" size="sm" onClick={() => setDialog('item')}>
                Add item
              </Button>
            </div>
          )
        }
      >
        {/* Disabled, since an item ticked now would be too late for the pending step. */}
        <fieldset disabled={steps.isBusy}>
          {status === 'planned' && <PlannedTripItems items={rows} />}
          {status === 'in_progress' && <ShoppingTripItems items={rows} />}
          {!isOpenTrip(trip) && <DoneTripItems trip={trip} />}
        </fieldset>
      </SectionCard>
      {status === 'planned' && (
        <>
          <SaveFailure saving={failures} stays>
            {changeFailed}
          </SaveFailure>
          <BudgetLeft trip={trip} />
        </>
      )}
      {status === 'in_progress' && (
        <ShopFooter summary={tripSummaryText(trip)} failures={failures}>
          <Button {...steps.button('complete')}>Complete</Button>
        </ShopFooter>
      )}

      {dialog === 'item' && <AddTripItemDialog tripId={trip.id} onClose={close} />}
      {dialog === 'recipe' && <AddRecipeToTripDialog tripId={trip.id} onClose={close} />}
      {dialog === 'details' && <TripDetailsDialog trip={trip} onClose={close} />}
      {dialog === 'complete' && <CompleteTripDialog trip={trip} steps={steps} onClose={close} />}
      {dialog === 'cancel' && <CancelTripDialog steps={steps} onClose={close} />}
      {dialog === 'delete' && <DeleteTripDialog trip={trip} onClose={close} />}
    </>
  );
}

/** Says what failed to save, since a notice among the items would move them under the finger. */
function ShopFooter({ failures, ...footer }: PinnedFooterProps & { failures: FailingSaves }) {
  // `useFailureText` is a hook, so it can't be called only for trips in the shop from within
  // `Trip`. This component is mounted just for that stage, which lets the hook run unconditionally
  // here.
  return <PinnedFooter {...footer} failure={useFailureText(failures, changeFailed)} />;
}

/**
 * Only reports the choice; `Trip` opens the dialog.
 */
function TripMenu({
  canChange,
  onChoose,
}: {
  canChange: boolean;
  onChoose: (dialog: TripDialog) => void;
}) {
  // Deleting stays available for finished trips and while a trip is ending, whereas editing and
  // cancelling need `canChange`.
  return (
    <MoreMenu label="More list actions">
      {canChange && (
        <>
          <MenuItem icon={<Pencil size={16} />} onSelect={() => onChoose('details')}>
            Edit details
          </MenuItem>
          <MenuItem icon={<Ban size={16} />} onSelect={() => onChoose('cancel')}>
            Cancel this trip
          </MenuItem>
        </>
      )}
      <MenuItem danger icon={<Trash2 size={16} />} onSelect={() => onChoose('delete')}>
        Delete list
      </MenuItem>
    </MoreMenu>
  );
}

/**
 * Puts two figures of different scope side by side: the planned total is of this trip alone, while
 * the amount left comes from the month's whole budget. They are therefore not meant to add up to
 * the budget.
 */
function BudgetLeft({ trip }: { trip: ShoppingTrip }) {
  const budget = useBudget().data;
  // While the budget loads, or if that fails, the line is left out and the list works without it.
  if (!budget) return null;
  const { left } = budgetSummary(budget);
  // The planned part is dropped if no item has a planned cost, so that a list without prices
  // doesn't claim to cost nothing. A negative amount left is marked as over budget; exactly 0 is
  // not.
  return (
    <p className={styles.budget}>
      {tripHasPlannedCosts(trip) && (
        <span>
          Planned <strong>{formatEuro(tripPlannedTotal(trip))}</strong>
        </span>
      )}
      <span>
        Budget left after all open lists{' '}
        <strong className={left < 0 ? styles.over : undefined}>{formatEuro(left)}</strong>
      </span>
    </p>
  );
}
