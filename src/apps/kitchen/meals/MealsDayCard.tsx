/*
 * Shows one day's macros and meals, with buttons to step through the days. The chosen day is kept
 * as a distance from today, and everything shown follows from it: the date, the title and the data
 * read by `useDayMeals`. Each meal row owns its own delete, while setting goals is left to the
 * parent through `onSetGoals`.
 */
import { Trash2, Utensils } from 'lucide-react';
import { useId, useState } from 'react';
import { Link } from 'react-router';
import { addDays } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { formatLongDay } from '../days.ts';
import { useDayMeals } from '../shared/useDayMeals.ts';
import { useDeleteNutritionMeal } from './client.ts';
import { MacroBars } from './MacroBars.tsx';
import styles from './meals.module.css';
import { formatMacroAmount, type Meal, macroTexts } from './records.ts';

export function MealsDayCard({ onSetGoals }: { onSetGoals: () => void }) {
  // Counts backwards: 0 is today and 1 is yesterday. Because no date is stored, a card left at 0
  // follows whatever `useToday` returns.
  const [daysAgo, setDaysAgo] = useState(0);
  const day = addDays(useToday(), -daysAgo);
  // The array covers distances 0 and 1. At 2 the lookup gives undefined, and the title becomes the
  // formatted date.
  const title = ['Today', 'Yesterday'][daysAgo] ?? formatLongDay(day);
  // `goal` is null when there is no goal, and the hint to set one tests for exactly null. An
  // undefined goal therefore doesn't bring up the hint.
  const { read, totals, goal } = useDayMeals(day);

  return (
    <SectionCard
      title={title}
      titleId={useId()}
      action={
        <PeriodNav
          label="Day"
          previous={{ label: 'Previous day', onClick: () => setDaysAgo(daysAgo + 1) }}
          next={{
            label: 'Next day',
            disabled: daysAgo === 0,
            // The `disabled` above keeps this from going below 0; a distance of -1 would open
            // tomorrow.
            onClick: () => setDaysAgo(daysAgo - 1),
          }}
        />
      }
    >
      <Loaded read={read} loading="Loading meals…" failed="Could not load meals for this day.">
        {(meals) => (
          <div className={styles.day}>
            <h3 className="visuallyHidden">{title}’s macros</h3>
            <MacroBars totals={totals} goal={goal} />
            {goal === null && (
              <p className={styles.hint}>
                No daily goals yet.
                <button type="button" className={forms.linkButton} onClick={onSetGoals}>
                  Set goals
                </button>
              </p>
            )}
            {meals.length ? (
              <ul className={styles.rows}>
                {meals.map((meal) => (
                  <MealRow key={meal.id} meal={meal} dayTitle={title} />
                ))}
              </ul>
            ) : (
              <EmptyState
                icon={Utensils}
                title="No meals logged"
                action={
                  <Button asChild variant="ghost">
                    <Link to="/grocery/recipes">Find a recipe</Link>
                  </Button>
                }
              >
                Log what you ate when you finish cooking a recipe.
              </EmptyState>
            )}
          </div>
        )}
      </Loaded>
    </SectionCard>
  );
}

/**
 * A row of its own for each meal gives each one its own delete state, so a failure is reported
 * under the meal it belongs to and the other rows are not affected.
 */
function MealRow({ meal, dayTitle }: { meal: Meal; dayTitle: string }) {
  // The mutation is bound to this meal, which is why `mutate` is called without arguments. It
  // starts on the click, with no confirmation in between.
  const deleting = useDeleteNutritionMeal(meal);
  // The remove label names both the meal and the day, as in “Remove Soup from today”, because the
  // button itself shows just an icon and several rows have the same one.
  return (
    <li className={rows.sectionRow}>
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{meal.recipe_name}</span>
        <PartsLine
          parts={[plural(meal.servings, 'serving'), ...macroTexts(meal, formatMacroAmount)]}
        />
      </div>
      <IconButton
        label={`Remove ${meal.recipe_name} from ${dayTitle.toLocaleLowerCase()}`}
        onClick={() => deleting.mutate()}
      >
        <Trash2 size={16} aria-hidden="true" />
      </IconButton>
      <SaveFailure saving={deleting} className={styles.failure}>
        Could not remove this meal. Try again.
      </SaveFailure>
    </li>
  );
}
