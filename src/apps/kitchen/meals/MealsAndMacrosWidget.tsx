/*
 * Shows today's macros on a widget card, with a link to the recipes for logging a meal. The bars
 * appear once at least one meal is logged; before that a line of text says how to start.
 */
import { useContext } from 'react';
import type { AppEntry } from '#/ui/app/app.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { plural } from '#/ui/kit/plural.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { WidgetContext, widgetRowUnit } from '#/ui/widgets/widgetContext.ts';
import { useDayMeals } from '../shared/useDayMeals.ts';
import { MacroBars } from './MacroBars.tsx';
import styles from './meals.module.css';

export function MealsAndMacrosWidget({ app }: { app: AppEntry }) {
  // Extra height goes into thicker bars: 8 pixels with no extra rows, plus one `widgetRowUnit` per
  // extra row.
  const { extraRows } = useContext(WidgetContext);
  const { meals, totals, goal, isLoading, read } = useDayMeals(useToday());
  // A failed read counts as a failure only while there is no data, so meals that were already read
  // stay visible.
  return (
    <WidgetCard
      app={app}
      loading={isLoading}
      failed={read.isError && !read.data}
      actions={<WidgetLink to="/grocery/recipes">Log a meal</WidgetLink>}
    >
      <div className={styles.widget}>
        <Text color="subtle" size="sm">
          {meals.length
            ? `${plural(meals.length, 'meal')} logged`
            : 'No meals logged yet. Log one after cooking a recipe.'}
        </Text>
        {meals.length > 0 && (
          <MacroBars
            compact
            totals={totals}
            goal={goal}
            barHeight={8 + extraRows * widgetRowUnit}
          />
        )}
      </div>
    </WidgetCard>
  );
}
