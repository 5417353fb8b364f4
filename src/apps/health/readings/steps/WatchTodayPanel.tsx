/*
 * Stacks cards of what the watch measured: steps, raised heart rate and recent exercise. Two
 * queries feed them: the health day gives the steps, the stretches and the day's own sessions, and
 * the watch days give the history for the steps card and the session list. The steps card waits
 * for both, while the other two cards depend on one query each, so a failure of one leaves the
 * rest of the panel in place.
 */
import { Activity, Watch } from 'lucide-react';
import { Link } from 'react-router';
import { addDays, deviceDateText, formatClockTime } from '#/ui/dates/dates.ts';
import { classes } from '#/ui/kit/classes.ts';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import section from '../../ChartSection.module.css';
import { Muted } from '../../ChartSection.tsx';
import { useHealthDay } from '../../client.ts';
import type { RaisedStretch } from '../../records.ts';
import { useWatchDays } from '../../watch/client.ts';
import type { WatchDay } from '../../watch/records.ts';
import { stretchText } from '../last24Hours.ts';
import { StepsCard } from './StepsCard.tsx';
import styles from './steps.module.css';
import { humanizeName } from './steps.ts';
import { useStepsLast24Hours } from './useStepsLast24Hours.ts';

/** The watch's readings, as a column of cards for Exercise's Today. */
export function WatchTodayPanel({ date }: { date: string }) {
  const day = useHealthDay(date);
  // Twenty-one days with both ends. The steps card gets them all, the session list just the last
  // seven.
  const watch = useWatchDays(addDays(date, -20), date);
  // The day is undefined until it has been read, which the hook accepts, so it can be called
  // unconditionally as hooks must be.
  const rolled = useStepsLast24Hours(day.data);
  const measures = day.data?.measures;
  // Six days back, with the day itself, makes seven. For 2026-03-09 it is 2026-03-03. Days in this
  // form sort as text in the order of the calendar, so the filter below can compare strings.
  const weekStart = addDays(date, -6);
  // The steps card waits for isFetched rather than for the day's data, because isFetched also
  // turns true after a failure: the card then appears without a count instead of loading forever.
  // The session list treats only a failed first read as an error, so a failed refresh leaves the
  // sessions that are already there.
  return (
    <div className={classes(grid.stack, styles.panel)}>
      <Loaded
        // Its figures need both queries, and would change if one came later.
        read={{ ...watch, data: day.isFetched ? watch.data : undefined }}
        loading="Loading watch readings…"
        failed="Could not load watch readings. Try again."
        canRetry
        guess={190}
      >
        {({ days }) => (
          <StepsCard
            date={date}
            steps={measures?.steps ?? null}
            days={days}
            exercise={measures?.exercise_sessions ?? []}
            rolled={rolled}
          />
        )}
      </Loaded>
      {day.isError && <ReadFailure>Could not load today’s heart-rate stretches.</ReadFailure>}
      <KeptRoom name="raised heart rate" isWaiting={!day.data}>
        <RaisedHeartRate stretches={measures?.raised ?? []} />
      </KeptRoom>
      <SectionCard
        title={
          <span className={styles.title}>
            <Watch size={16} aria-hidden="true" /> Exercise from your watch
          </span>
        }
      >
        <Loaded
          read={{ ...watch, isError: watch.isLoadingError }}
          loading="Loading sessions…"
          failed="Watch sessions are unavailable."
          guess={110}
        >
          {({ days }) => <Sessions days={days.filter(({ day }) => day >= weekStart)} />}
        </Loaded>
      </SectionCard>
    </div>
  );
}

function RaisedHeartRate({ stretches }: { stretches: RaisedStretch[] }) {
  if (stretches.length === 0) return null;
  // Rounded to whole minutes: 08:00:00 to 08:12:40 is 760,000 ms, or 12.67 minutes, and shows as
  // 13.
  const minutesOf = ({ started_at, ended_at }: RaisedStretch) =>
    Math.round((Date.parse(ended_at) - Date.parse(started_at)) / 60_000);
  return (
    <SectionCard
      title={
        <span className={styles.title}>
          <Activity size={16} aria-hidden="true" /> Raised heart rate
        </span>
      }
    >
      <p className={section.line}>
        Worked out from your readings: at least 20 bpm above the day’s median for ten minutes.
      </p>
      <ul className={section.list}>
        {stretches.map((stretch) => (
          <li key={stretch.started_at}>
            <strong>{stretchText(stretch)}</strong>{' '}
            <Muted>
              {minutesOf(stretch)} min · peak {stretch.peak} bpm
            </Muted>
          </li>
        ))}
      </ul>
    </SectionCard>
  );
}

function Sessions({ days }: { days: WatchDay[] }) {
  // Newest first. flatMap makes a new array, so sorting in place leaves the query's cached days
  // untouched. The starts are compared as instants, because ISO strings with different offsets
  // would not sort correctly as text.
  const sessions = days
    .flatMap((day) => day.exercise_sessions)
    .sort((one, other) => Date.parse(other.started_at) - Date.parse(one.started_at));
  // The days arrive already cut to the last seven, so older sessions do not prevent this text.
  if (sessions.length === 0) {
    return (
      <div className={section.nothing}>
        <strong>No sessions yet</strong>
        <p className={section.line}>
          Start a walk, run or workout on the watch and it appears here with its kind and length.
        </p>
        <Link to="/profile/health">Watch settings</Link>
      </div>
    );
  }
  return (
    <ul className={classes(section.list, styles.sessions)}>
      {sessions.map(({ external_id, kind, minutes, started_at }) => (
        <li key={external_id}>
          <strong>
            {humanizeName(kind)} · {minutes} min
          </strong>{' '}
          <Muted>
            {deviceDateText(started_at, { weekday: 'short', day: 'numeric', month: 'short' })} ·{' '}
            {formatClockTime(started_at)} · from your watch
          </Muted>
        </li>
      ))}
    </ul>
  );
}
