/*
 * Shows what was logged today: bars for the totals against the goal, and a sentence that counts
 * and names the meals. A single `useDayMeals` call supplies everything. Only `read` goes through
 * `Loaded`, but the totals and goal are drawn inside its callback, so they appear together with
 * the meals.
 */
import { Link } from 'react-router';
import { useToday } from '#/ui/dates/useNow.ts';
import { plural } from '#/ui/kit/plural.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { MacroBars } from '../meals/MacroBars.tsx';
import { useDayMeals } from '../shared/useDayMeals.ts';

export function TodaysMealsCard() {
  // A day without meals still gets its bars; only the sentence below them changes.
  const { read, totals, goal } = useDayMeals(useToday());
  return (
    <SectionCard
      title="Today’s meals"
      label="Today’s meals"
      action={
        <Link to="/meals" className={rows.sectionAction}>
          Open meals
        </Link>
      }
    >
      <Loaded read={read} loading="Loading meals…" failed="Could not load today's meals.">
        {(meals) => (
          <>
            <MacroBars compact totals={totals} goal={goal} />
            <Text size="sm" color="subtle">
              {meals.length
                ? `${plural(meals.length, 'meal')} logged: ${meals.map((meal) => meal.recipe_name).join(', ')}`
                : 'Nothing logged yet. Cooking a recipe can log it for you.'}
            </Text>
          </>
        )}
      </Loaded>
    </SectionCard>
  );
}
