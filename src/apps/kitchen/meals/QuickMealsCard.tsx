/*
 * Lists the saved quick meals, each of which can be eaten, edited or deleted. The card reads the
 * meals and the ingredient names once and passes them to the rows. Each row has its own state for
 * eating and for its delete dialog, so one row's failure stays in that row. The rows report
 * success with a toast, which is why the list sits inside a `ToastProvider`.
 */
import { onlineManager } from '@tanstack/react-query';
import { Pencil, Trash2, Zap } from 'lucide-react';
import { useId, useState } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { MenuItem, MenuLink } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { ToastProvider, useToast } from '#/ui/page/ToastProvider.tsx';
import { formatGroceryAmount } from '../amounts.ts';
import { type IngredientNames, useIngredientNames } from '../useIngredientNames.ts';
import { useDeleteQuickMeal, useQuickConsume, useQuickMeals } from './client.ts';
import styles from './meals.module.css';
import type { QuickMeal } from './records.ts';

export function QuickMealsCard() {
  const read = useQuickMeals();
  // Asks for the names used by all meals together, so the rows need no lookup of their own. Until
  // the meals have loaded the list is empty, because a hook has to be called on every render.
  const names = useIngredientNames(read.data?.flatMap((meal) => meal.items) ?? []);

  return (
    <SectionCard
      title="Quick meals"
      titleId={useId()}
      action={
        <Link to="/meals/quick/new" className={rows.sectionAction}>
          New quick meal
        </Link>
      }
    >
      {read.data?.[0] && (
        <p className={styles.hint}>Eating one takes its ingredients out of stock.</p>
      )}
      <Loaded read={read} loading="Loading quick meals…" failed="Could not load quick meals.">
        {(meals) =>
          meals.length ? (
            <ToastProvider>
              <ul className={styles.rows}>
                {meals.map((meal) => (
                  <QuickMealRow key={meal.id} meal={meal} names={names} />
                ))}
              </ul>
            </ToastProvider>
          ) : (
            <EmptyState icon={Zap} title="No quick meals yet">
              Save a meal you eat often, like breakfast, then take its ingredients out of stock in
              one step.
            </EmptyState>
          )
        }
      </Loaded>
    </SectionCard>
  );
}

interface QuickMealRowProps {
  meal: QuickMeal;
  names: IngredientNames;
}

function QuickMealRow({ meal, names }: QuickMealRowProps) {
  const [isDeleting, setDeleting] = useState(false);
  // Bound to this meal, so `mutate` gets undefined as its data and the toast as its callback.
  const eating = useQuickConsume(meal);
  const toast = useToast();
  // The connection is checked when the callback runs, not at the click. Offline, the message says
  // that the stock will change later, as it would be wrong to report it as done.
  const eat = () =>
    eating.mutate(undefined, () =>
      toast(
        onlineManager.isOnline()
          ? `Took the ingredients for ${meal.name} out of stock.`
          : `The ingredients for ${meal.name} are taken out of stock once you are back online.`,
      ),
    );
  // An ingredient whose name isn't known is shown as “ingredient”, so its amount can still be
  // read. If the amount gives an empty text, `trim` removes the space that would be left before
  // the name.
  const items = meal.items.map(({ ingredient_id, quantity }) =>
    `${formatGroceryAmount(quantity)} ${names.get(ingredient_id)?.name ?? 'ingredient'}`.trim(),
  );

  // A meal whose id still counts as unsaved is shown, but `inert` blocks clicks and focus in its
  // whole row. Eating, editing and deleting all refer to the meal, and the edit link and the
  // delete use its id directly.
  return (
    <li className={rows.sectionRow} inert={isUnsaved(meal.id)}>
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{meal.name}</span>
        <PartsLine parts={items.length ? items : ['No ingredients']} commas />
      </div>
      <div className={rows.sectionRowEnd}>
        <Button
          variant="ghost"
          size="sm"
          aria-label={`Eat ${meal.name}`}
          loading={eating}
          onClick={eat}
        >
          Eat now
        </Button>
        <MoreMenu label={`More actions for ${meal.name}`}>
          <MenuLink
            icon={<Pencil size={16} />}
            to={`/meals/quick/${encodeURIComponent(meal.id)}/edit`}
          >
            Edit
          </MenuLink>
          <MenuItem danger icon={<Trash2 size={16} />} onSelect={() => setDeleting(true)}>
            Delete
          </MenuItem>
        </MoreMenu>
      </div>
      <SaveFailure saving={eating} className={styles.failure}>
        Could not record this. Try again.
      </SaveFailure>
      {isDeleting && <DeleteQuickMealDialog meal={meal} onClose={() => setDeleting(false)} />}
    </li>
  );
}

/**
 * Mounted by the row only while deleting is being confirmed, so a failure from an earlier attempt
 * is gone when it is opened again.
 */
function DeleteQuickMealDialog({ meal, onClose }: { meal: QuickMeal; onClose: () => void }) {
  // `onClose` is passed to `mutate` as its callback and not called on confirming, so the dialog
  // can stay open to show progress or `failureText`.
  const deleting = useDeleteQuickMeal(meal.id);
  return (
    <ConfirmDialog
      title={`Delete ${meal.name}?`}
      cancelLabel="Keep it"
      saving={deleting}
      failureText="It could not be deleted."
      onConfirm={() => deleting.mutate(undefined, onClose)}
      onClose={onClose}
    >
      Deletes the template only. Stock and meals you already logged stay as they are.
    </ConfirmDialog>
  );
}
