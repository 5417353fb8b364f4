/*
 * Lists today's watch sessions in a widget card, with their kind in readable words and their
 * length.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import section from '../../ChartSection.module.css';
import { useHealthDay } from '../../client.ts';
import { humanizeName } from './steps.ts';

export function WatchExerciseWidget({ app }: { app: AppEntry }) {
  const day = useHealthDay(useToday());
  // Falls back to an empty list while the day loads or if it has no measures. The card gets the
  // loading and failed states of the same query, to tell those cases from a day without exercise.
  const sessions = day.data?.measures?.exercise_sessions ?? [];
  return (
    <WidgetCard app={app} loading={day.isPending} failed={day.isLoadingError}>
      {sessions.length === 0 ? (
        <p className={section.line}>No watch exercise recorded.</p>
      ) : (
        <ul className={section.list}>
          {sessions.map(({ external_id, kind, minutes }) => (
            <li key={external_id}>
              {humanizeName(kind)} · {minutes} min
            </li>
          ))}
        </ul>
      )}
    </WidgetCard>
  );
}
