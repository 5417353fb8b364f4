/*
 * Shows up to two recipes that can be cooked now, in the same rows as the kitchen page. Ideas that
 * still lack something are left out, which is why `ready` is fixed here.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { classes } from '#/ui/kit/classes.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { useRecipeSuggestions } from '../recipes/client.ts';
import { CookingIdeaRow } from './CookingIdeaRow.tsx';
import styles from './today.module.css';

export function ReadyToCookWidget({ app }: { app: AppEntry }) {
  // `isLoadingError` is true only if the first load failed. After a failed refetch, the ideas read
  // before stay and the card isn't marked as failed.
  const { data, isPending, isLoadingError } = useRecipeSuggestions();
  return (
    <WidgetCard app={app} loading={isPending} failed={isLoadingError}>
      {data?.cookable.length ? (
        <ul className={classes(styles.list, styles.inWidget)}>
          {data.cookable.slice(0, 2).map((idea) => (
            <CookingIdeaRow key={idea.recipe_uuid} idea={idea} ready />
          ))}
        </ul>
      ) : (
        <Text size="sm" color="subtle">
          Add food and recipes to see what is ready to cook.
        </Text>
      )}
    </WidgetCard>
  );
}
