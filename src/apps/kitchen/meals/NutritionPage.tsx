/*
 * Gives a read-only view of today: the macros against the goal, then the meals with the latest
 * first. Nothing is changed here; logging a meal and setting goals are links to the meals page.
 */
import { useId } from 'react';
import { Link } from 'react-router';
import { useToday } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { useDayMeals } from '../shared/useDayMeals.ts';
import { MacroBars } from './MacroBars.tsx';
import styles from './meals.module.css';
import { type Meal, macroTexts } from './records.ts';

export function NutritionPage() {
  return (
    <PageFrame>
      <PageHeader title="Nutrition" summary="Your meals and daily goals." />
      <NutritionTodayCard />
    </PageFrame>
  );
}

function NutritionTodayCard() {
  // `read` supplies the meals to the function inside `Loaded`, while totals and goal come from the
  // hook beside it. The hint about goals needs exactly null, not undefined.
  const { read, totals, goal } = useDayMeals(useToday());
  return (
    <SectionCard title="Nutrition today" titleId={useId()} action={<ToMeals>Log a meal</ToMeals>}>
      <Loaded read={read} loading="Loading nutrition…" failed="Could not load today’s meals.">
        {(meals) => (
          <>
            <MacroBars totals={totals} goal={goal} />
            {goal === null && (
              <p className={styles.hint}>
                No dietary goal yet. <ToMeals>Set daily goals in Meals</ToMeals>
              </p>
            )}
            {meals.length ? (
              <EatenMeals meals={meals} />
            ) : (
              <p className={styles.hint}>
                No meals logged today. <ToMeals>Log your first meal</ToMeals>
              </p>
            )}
          </>
        )}
      </Loaded>
    </SectionCard>
  );
}

function EatenMeals({ meals }: { meals: Meal[] }) {
  // Sorts a copy, so the array passed in keeps its order. Times are compared as parsed moments and
  // not as text: 18:00+02:00 is 16:00 in UTC and so comes after 17:00Z in this list, although its
  // text is the greater one. Meals with equal times keep the order they came in.
  const newestFirst = meals.toSorted(
    (one, other) => Date.parse(other.eaten_at) - Date.parse(one.eaten_at),
  );
  // The macros are turned to text with plain `String`, where the day card on the meals page passes
  // `formatMacroAmount`.
  return (
    <ul className={styles.rows}>
      {newestFirst.map((meal) => (
        <li key={meal.id} className={rows.sectionRow}>
          <div className={rows.sectionRowMain}>
            <strong className={rows.sectionRowTitle}>{meal.recipe_name}</strong>
            <PartsLine parts={macroTexts(meal, String)} />
          </div>
        </li>
      ))}
    </ul>
  );
}

/**
 * One link for all three prompts on the card, so they share target and style and differ just in
 * their text.
 */
function ToMeals({ children }: { children: string }) {
  return (
    <Link to="/meals" className={rows.sectionAction}>
      {children}
    </Link>
  );
}
