/*
 * Puts the waiting questions and the current month's card into a widget. Only the read of the
 * things controls the widget's loading and failed states, since the month card shows its own.
 * Until the things are there, the questions get an empty list.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import grid from '#/ui/page/pageGrid.module.css';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WaitingQuestions } from '../buying/WaitingQuestions.tsx';
import { useShoppingThings } from '../client.ts';
import { ShoppingMonthCard } from './ShoppingMonthCard.tsx';

export function ShoppingMonthWidget({ app }: { app: AppEntry }) {
  const { data = [], isPending, isLoadingError } = useShoppingThings();
  return (
    <WidgetCard app={app} loading={isPending} failed={isLoadingError}>
      <div className={grid.stack}>
        <WaitingQuestions things={data} compact />
        <ShoppingMonthCard />
      </div>
    </WidgetCard>
  );
}
