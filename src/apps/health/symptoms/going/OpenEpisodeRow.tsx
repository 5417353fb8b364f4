/*
 * Shows an open episode as a link, followed by the questions it raises: how bad it is today, once
 * it counts in days, and whether each remedy that is ready to rate has helped. Remedies and their
 * uses come from separate queries and are joined here by id. Until both have data, the row keeps a
 * minimum height so that the page moves less when they arrive. The whole block is inert while the
 * episode is unsaved.
 */
import { CircleHelp } from 'lucide-react';
import { isUnsaved } from '#/platform/randomId.ts';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { formatClockTime, formatDayLabel, minutesBetween, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useRoom } from '#/ui/page/rooms.ts';
import type { Episode, Symptom } from '../../records.ts';
import { useRemedyUses, useSymptomRemedies } from '../../remedies/client.ts';
import { isReadyToRate } from '../../remedies/outcomes.ts';
import { RemedyName } from '../../remedies/RemedyName.tsx';
import type { Remedy } from '../../remedies/records.ts';
import { overnightEpisodeDay } from '../episodeTime.ts';
import { LinkRow } from '../LinkRow.tsx';
import { episodePath, symptomPath } from '../paths.ts';
import look from '../symptoms.module.css';
import { EpisodeTodayControls } from './EpisodeTodayControls.tsx';
import styles from './OpenEpisodeRow.module.css';

/** The open episode of a symptom without places, with the questions that are due by now. */
export function OpenEpisodeRow({ symptom, episode }: { symptom: Symptom; episode: Episode }) {
  const now = useNow();
  const allRemedies = useSymptomRemedies(symptom.uuid);
  const allUses = useRemedyUses(symptom.uuid);
  // The remedies taken, and whether they helped, load later than the episode.
  const { height = 76, contents } = useRoom(`open episode of ${symptom.uuid}`);
  // While either list is missing, the minimum height is the one from `useRoom`, or 76 if it has
  // none. Afterwards the contents alone decide.
  const isWaiting = !allRemedies.data || !allUses.data;
  const remedies = allRemedies.data ?? [];
  // Newest first. `filter` makes a new array, so sorting in place leaves the query's data
  // untouched. A use whose remedy isn't found keeps an undefined one, which is why it is checked
  // before anything is shown.
  const taken = (allUses.data ?? [])
    .filter((use) => use.episode_uuid === episode.uuid)
    .sort((one, other) => Date.parse(other.used_at) - Date.parse(one.used_at))
    .map((use) => ({ use, remedy: remedies.find(({ uuid }) => uuid === use.remedy_uuid) }));
  // Undefined if nothing was taken. Only this one is named in the main row.
  const [latest] = taken;
  // Null while the episode counts in hours, and this one value switches the duration, the start
  // text and the daily controls together. Started on 2 March at 23:30, it is still null at 10:00
  // on the 3rd and 3 on the 4th.
  const day = overnightEpisodeDay(episode.started_at, now);
  // The page of a symptom with a map doesn't show remedies.
  const askingPage = symptom.map ? episodePath(symptom, episode) : symptomPath(symptom);

  return (
    <div
      ref={contents}
      className={look.rows}
      style={{ minHeight: isWaiting ? height : undefined }}
      inert={isUnsaved(episode.uuid)}
    >
      <LinkRow
        to={episodePath(symptom, episode)}
        aria-label={`Open ${symptom.name.toLowerCase()} episode`}
        start={<span className={styles.dot} />}
        end={
          day ? `Day ${day}` : <DurationText minutes={minutesBetween(episode.started_at, now)} />
        }
      >
        <strong>{startText(episode, day !== null, now)}</strong>
        {latest?.remedy && <Taken remedy={latest.remedy} at={latest.use.used_at} />}
      </LinkRow>
      {day !== null && <EpisodeTodayControls episode={episode} symptomName={symptom.name} />}
      {taken.map(
        ({ use, remedy }) =>
          remedy &&
          isReadyToRate(use, now) && (
            <DidItHelpPrompt key={use.uuid} to={askingPage} remedy={remedy} at={use.used_at} />
          ),
      )}
    </div>
  );
}

/**
 * Once days are counted, the day is enough. Before that the clock time matters, with the day in
 * front if the episode started before today's midnight.
 */
function startText({ started_at }: Episode, countsDays: boolean, now: number): string {
  const day = toIsoDate(started_at);
  if (countsDays) return `Since ${formatDayLabel(day)}`;
  const time = formatClockTime(started_at);
  return day === toIsoDate(now) ? time : `${formatDayLabel(day)} ${time}`;
}

/**
 * Only a link: the answer is given on the page that it opens. Each use gets its own, so a remedy
 * taken twice can be asked about twice, told apart by the time.
 */
function DidItHelpPrompt({ to, remedy, at }: { to: string; remedy: Remedy; at: string }) {
  return (
    <LinkRow
      to={to}
      aria-label={`Answer whether ${remedy.name} helped`}
      start={<CircleHelp size={16} className={styles.question} aria-hidden="true" />}
      end={<span className={styles.question}>Did it help?</span>}
    >
      <Taken remedy={remedy} at={at} />
    </LinkRow>
  );
}

/**
 * Shows the clock time without a day, also for a use from an earlier one.
 */
function Taken({ remedy, at }: { remedy: Remedy; at: string }) {
  return (
    <span className={styles.taken}>
      <RemedyName remedy={remedy} withStrength={false} /> <span>{formatClockTime(at)}</span>
    </span>
  );
}
