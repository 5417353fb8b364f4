/*
 * Sums up today's symptoms in a card, from two reads: the day, which brings the symptoms with
 * their open episodes, and then the past episodes of those symptoms. The card's actions start an
 * episode of a symptom that isn't archived. If there is no such symptom, a form for adding one
 * takes their place.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { formatDayLabel, minutesBetween, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { WidgetActions, WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { useRecentClosedEpisodes, useSymptomDay } from './client.ts';
import { StartEpisodeButton } from './going/StartEpisodeButton.tsx';
import { SymptomEpisodes } from './going/SymptomEpisodes.tsx';
import { NewSymptomForm } from './NewSymptomForm.tsx';
import { episodePath } from './paths.ts';
import { inOrder, newEpisodeText } from './records.ts';
import look from './symptoms.module.css';

/** Open episodes, the last one that ended, and a start button for every symptom. */
export function RecentEpisodesWidget({ app }: { app: AppEntry }) {
  const today = toIsoDate(useNow());
  const day = useSymptomDay(today);
  const symptoms = inOrder(day.data?.symptoms ?? []);
  const active = symptoms.filter((symptom) => !symptom.archived);
  // Taken from all symptoms, not from `active`: an archived one with an open episode is still
  // listed here, though it has no start button.
  const going = symptoms.filter((symptom) => symptom.open_episodes.length > 0);
  // Waits for the day in effect: until that is read there are no symptoms, so nothing is requested
  // and `isLoading` is false. That is why the card also checks `day.isPending`.
  const { closed, isLoading, hasFailed } = useRecentClosedEpisodes(symptoms, today);
  // Limits only the episodes that have ended. Open ones are all shown, however many there are.
  const rows = useWidgetRows(3);
  // `isLoadingError` is true only if the first read failed. When a later refetch fails, the card
  // goes on showing what it has.
  return (
    <WidgetCard
      app={app}
      loading={day.isPending || isLoading}
      failed={day.isLoadingError || hasFailed}
      actions={
        active.length > 0 &&
        active.map((symptom) => (
          <StartEpisodeButton
            key={symptom.uuid}
            symptom={symptom}
            label={newEpisodeText(symptom)}
          />
        ))
      }
    >
      <div className={look.stack}>
        {going.map((symptom) => (
          <div key={symptom.uuid}>
            <div className={look.chips}>
              <AppIcon icon={symptom.icon} fallback="icon:activity" size="sm" />
              <strong>{symptom.name}</strong>
            </div>
            <SymptomEpisodes symptom={symptom} />
          </div>
        ))}
        <div>
          {closed.slice(0, rows).map(({ symptom, episode }) => (
            <WidgetListRow
              key={episode.uuid}
              to={episodePath(symptom, episode)}
              name={symptom.name}
              detail={formatDayLabel(toIsoDate(episode.started_at))}
              end={<DurationText minutes={minutesBetween(episode.started_at, episode.ended_at)} />}
            />
          ))}
          {closed.length === 0 && <p className={look.quiet}>No recent episodes.</p>}
        </div>
        {active.length === 0 && (
          <WidgetActions>
            <p className={look.quiet}>Add a symptom to start tracking episodes.</p>
            <NewSymptomForm />
          </WidgetActions>
        )}
      </div>
    </WidgetCard>
  );
}
