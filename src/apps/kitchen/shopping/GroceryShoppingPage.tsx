/*
 * Splits the user's trips into open lists and past ones, and shows them beside the month's budget.
 * One read supplies both sections and the count in the header, with `isOpenTrip` deciding the
 * side, so a trip is in exactly one of them. Both sections sort before they cut, and hand their
 * trips to the same growing list. The dialog for a new list depends on the `new` value of
 * `useAddressDialog`.
 */
import { Plus, ShoppingCart } from 'lucide-react';
import { useId, useState } from 'react';
import { useAddressDialog } from '#/ui/dialogs/useAddressDialog.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { plural } from '#/ui/kit/plural.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { usePrefetchedIngredients } from '../catalog/client.ts';
import { BudgetCard } from './BudgetCard.tsx';
import { useTripsAsLeft } from './client.ts';
import { isOpenTrip, type ShoppingTrip, sortTrips } from './records.ts';
import { TripCard } from './TripCard.tsx';
import { TripDetailsDialog } from './TripDetailsDialog.tsx';

/** The open lists, the finished trips, and the month's budget. */
export function GroceryShoppingPage() {
  const trips = useTripsAsLeft();
  // A list is in the order of their categories, also in a shop without a network.
  usePrefetchedIngredients();
  // The button shows the dialog with the value "1", and the page renders it only for exactly that
  // value.
  const dialog = useAddressDialog(['new'], { replace: true });
  return (
    <PageFrame>
      <PageHeader
        title="Shopping"
        summary={trips.data && plural(trips.data.filter(isOpenTrip).length, 'open list')}
        actions={
          <Button onClick={() => dialog.show('new', '1')}>
            <Plus size={16} aria-hidden="true" />
            New list
          </Button>
        }
      />
      <div className={grid.pageGridMainSide}>
        <div className={grid.stack}>
          <Loaded
            read={trips}
            loading="Loading lists…"
            failed="Could not load your shopping lists. Reload to try again."
            guess={640}
          >
            {(all) => (
              <>
                <OpenLists trips={sortTrips(all.filter(isOpenTrip))} />
                <PastTrips trips={sortTrips(all.filter((trip) => !isOpenTrip(trip)))} />
              </>
            )}
          </Loaded>
        </div>
        <BudgetCard />
      </div>
      {dialog.shown?.value === '1' && <TripDetailsDialog onClose={dialog.close} />}
    </PageFrame>
  );
}

/**
 * Unlike the past trips, this section stays when it is empty and tells how to start a list.
 */
function OpenLists({ trips }: { trips: ShoppingTrip[] }) {
  return (
    <SectionCard title="Open lists" titleId={useId()} flush>
      {trips.length ? (
        <Trips trips={trips} />
      ) : (
        <EmptyState icon={ShoppingCart} title="No open lists">
          Start a list here, or add what a recipe is missing from the recipe page.
        </EmptyState>
      )}
    </SectionCard>
  );
}

/**
 * How many past trips show at first. With 7 trips, 5 are listed and the button reads "Show all 7";
 * with 5 or fewer there is no button.
 */
const recent = 5;

function PastTrips({ trips }: { trips: ShoppingTrip[] }) {
  const [showsAll, setShowsAll] = useState(false);
  // Must come before the early return, since React needs the same hooks in the same order on each
  // render, also when the first trip arrives later.
  const titleId = useId();
  if (!trips.length) return null;
  return (
    <SectionCard
      title="Past trips"
      titleId={titleId}
      flush
      action={
        trips.length > recent && (
          <button type="button" className={forms.linkButton} onClick={() => setShowsAll(!showsAll)}>
            {showsAll ? 'Show recent' : `Show all ${trips.length}`}
          </button>
        )
      }
    >
      <Trips trips={showsAll ? trips : trips.slice(0, recent)} />
    </SectionCard>
  );
}

/**
 * Expects its trips already sorted, since it cuts from the front.
 */
function Trips({ trips }: { trips: ShoppingTrip[] }) {
  // `shown` is how many trips to render now; `end` has to follow the list in the page.
  const { shown, end } = useGrowingList(trips.length);
  return (
    <>
      <ul>
        {trips.slice(0, shown).map((trip) => (
          <TripCard key={trip.id} trip={trip} />
        ))}
      </ul>
      {end}
    </>
  );
}
