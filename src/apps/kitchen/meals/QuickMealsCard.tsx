import { Pencil, Trash2, Zap } from 'lucide-react';
import { useId, useState } from 'react';
import { Link } from 'react-router';
import { ApiError, errorText } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { MenuItem, MenuLink } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { formatGroceryAmount } from '../amounts.ts';
import { type IngredientNames, useIngredientNames } from '../useIngredientNames.ts';
import { useDeleteQuickMeal, useQuickConsume, useQuickMeals } from './client.ts';
import styles from './meals.module.css';
import type { QuickMeal } from './records.ts';

const couldNotRecord = 'Could not record this. Try again.';

/** The result of recording a quick meal. */
type Outcome = { eatenId: string } | { failure: unknown };

export function QuickMealsCard() {
  const read = useQuickMeals();
  const names = useIngredientNames(read.data?.flatMap((meal) => meal.items) ?? []);
  const [outcome, setOutcome] = useState<Outcome>();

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
            <ul className={styles.rows}>
              {meals.map((meal) => (
                <QuickMealRow key={meal.id} meal={meal} names={names} onOutcome={setOutcome} />
              ))}
            </ul>
          ) : (
            <EmptyState icon={Zap} title="No quick meals yet">
              Save a meal you eat often, like breakfast, then take its ingredients out of stock in
              one step.
            </EmptyState>
          )
        }
      </Loaded>
      {/* Below the buttons, which stay where they are pressed. */}
      {outcome && <OutcomeNotice outcome={outcome} meals={read.data} />}
    </SectionCard>
  );
}

function OutcomeNotice({ outcome, meals }: { outcome: Outcome; meals: QuickMeal[] | undefined }) {
  if ('failure' in outcome) {
    // Only the server knows whether the stock is sufficient.
    const fallback =
      outcome.failure instanceof ApiError && outcome.failure.status < 500
        ? 'Not enough of these ingredients is in stock.'
        : couldNotRecord;
    return <Notice tone="error">{errorText(outcome.failure, fallback)}</Notice>;
  }
  const name = meals?.find(({ id }) => id === outcome.eatenId)?.name ?? 'this meal';
  return <Notice tone="success">Took the ingredients for {name} out of stock.</Notice>;
}

interface QuickMealRowProps {
  meal: QuickMeal;
  names: IngredientNames;
  onOutcome: (outcome: Outcome | undefined) => void;
}

function QuickMealRow({ meal, names, onOutcome }: QuickMealRowProps) {
  const [isDeleting, setDeleting] = useState(false);
  const eating = useQuickConsume(meal);
  useFailureText(eating, couldNotRecord);
  const eat = () => {
    onOutcome(undefined);
    eating.mutateAsync().then(
      () => onOutcome({ eatenId: meal.id }),
      (failure: unknown) => onOutcome({ failure }),
    );
  };
  const items = meal.items.map(({ ingredient_id, quantity }) =>
    `${formatGroceryAmount(quantity)} ${names.get(ingredient_id)?.name ?? 'ingredient'}`.trim(),
  );

  return (
    <li className={rows.sectionRow}>
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{meal.name}</span>
        <PartsLine parts={items.length ? items : ['No ingredients']} commas />
      </div>
      <div className={rows.sectionRowEnd}>
        <Button
          variant="ghost"
          size="sm"
          aria-label={`Eat ${meal.name}`}
          loading={eating.isPending}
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
      {isDeleting && <DeleteQuickMealDialog meal={meal} onClose={() => setDeleting(false)} />}
    </li>
  );
}

function DeleteQuickMealDialog({ meal, onClose }: { meal: QuickMeal; onClose: () => void }) {
  const deleting = useDeleteQuickMeal(meal.id, onClose);
  return (
    <ConfirmDialog
      title={`Delete ${meal.name}?`}
      confirmLabel="Delete"
      cancelLabel="Keep it"
      write={deleting}
      failureText="It could not be deleted."
      onConfirm={() => deleting.mutate()}
      onClose={onClose}
    >
      Deletes the template only. Stock and meals you already logged stay as they are.
    </ConfirmDialog>
  );
}
