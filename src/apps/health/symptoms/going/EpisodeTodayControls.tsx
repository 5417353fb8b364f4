/*
 * Lets the user end an episode of several days or set today's severity, above bars of its
 * readings. Both actions go through one `edit`, so a single failure message covers them. Ending it
 * uses `nowWithin`, which never gives a time before the start.
 */
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { Episode } from '../../records.ts';
import { useEditEpisode } from '../client.ts';
import { lastReadingToday, nowWithin } from '../episodeTime.ts';
import look from '../symptoms.module.css';
import { IntensitySlider } from './IntensitySlider.tsx';
import { WorstReadingBars } from './WorstReadingBars.tsx';

/** The daily questions of an episode that lasts for days. */
export function EpisodeTodayControls(props: { episode: Episode; symptomName: string }) {
  const { episode, edit, saving } = useEditEpisode(props.episode);
  // `lastReadingToday` takes the last reading dated on this day, so past midnight yesterday's
  // answer no longer fills the slider and the question is open again.
  const now = useNow();
  return (
    <div className={look.stack}>
      <div className={look.row}>
        <span className={look.words}>Still going</span>
        <Button
          size="sm"
          variant="ghost"
          onClick={() => edit({ to: { ended_at: nowWithin(episode) } })}
        >
          It's over
        </Button>
      </div>
      <IntensitySlider
        symptomName={props.symptomName}
        when="today"
        value={lastReadingToday(episode, now)}
        onCommit={(intensity) => edit({ to: { intensity, pressed: Date.now() } })}
      />
      <WorstReadingBars episode={episode} />
      <HealthSaveFailure saving={saving} />
    </div>
  );
}
