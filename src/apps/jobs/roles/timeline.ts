/*
 * Turns a role's events into a short text for its standing and into a dated history. Undone events
 * are left out of both. The next interview is found first, because the standing text names its day
 * and the history returns it apart from the other entries.
 */
import { formatClockTime, formatDayLabel, labelText, toIsoDate } from '#/ui/dates/dates.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { type JobEvent, type JobRole, jobEventLabels, newestFirst } from '../records.ts';
import { formatShortDate } from '../texts.ts';

type Interview = JobEvent & { scheduled_at: string };

/** The earliest interview that hasn't started. */
function nextInterview(job: Pick<JobRole, 'events'>, now = Date.now()): Interview | undefined {
  // An event without a date parses to NaN, which fails the comparison with now, so it is dropped
  // before the sort. The filter also makes a new array, so sorting leaves job.events as it was.
  const startOf = ({ scheduled_at }: JobEvent) => Date.parse(scheduled_at ?? '');
  return job.events
    .filter(
      (event): event is Interview =>
        !event.undone && event.kind === 'interview' && startOf(event) >= now,
    )
    .sort((a, b) => startOf(a) - startOf(b))[0];
}

export function roleStandingText(job: JobRole, now = Date.now()): string | undefined {
  if (job.standing === 'going_for') return 'Going for · not sent yet';
  if (job.standing === 'sent')
    return dotted('Sent', job.applied_on && formatShortDate(job.applied_on));
  if (job.standing !== 'in_talks') return undefined;
  const interview = nextInterview(job, now);
  if (!interview) return 'Talking';
  // A round of 2 gives "Talking · round 2 on" and the day, and no round gives just "Talking on".
  const round = interview.round ? ` · round ${interview.round}` : '';
  return `Talking${round} on ${formatDayLabel(toIsoDate(interview.scheduled_at))}`;
}

/** The history of a role. The entry without an event marks when the application was sent. */
export function timelineOf(job: JobRole, now = Date.now()) {
  const events = job.events.filter(({ undone }) => !undone);
  const upcoming = nextInterview(job, now);
  // Kinds without a label are skipped. The comparison by identity works because the upcoming
  // interview is one of these same event objects.
  const listed = events.filter(
    (event) => Object.hasOwn(jobEventLabels, event.kind) && event !== upcoming,
  );
  // An event with a scheduled time is dated by it and not by when it was recorded, so the entries
  // are sorted again by that date below.
  const entries: { date: string; event?: JobEvent }[] = newestFirst(listed, ({ at }) => at).map(
    (event) => ({ date: event.scheduled_at ?? event.at, event }),
  );
  const sentOn = job.application?.sent?.sent_at ?? job.applied_on;
  if (sentOn) entries.push({ date: sentOn });
  return {
    upcoming,
    entries: newestFirst(entries, ({ date }) => date),
    applied: Boolean(sentOn),
    chosen: events.find(({ kind, to_stage }) => kind === 'stage' && to_stage === 'shortlisted'),
  };
}

export const jobEventTitle = ({ kind, round }: JobEvent): string =>
  kind === 'interview' && round ? `Interview, round ${round}` : (jobEventLabels[kind] ?? kind);

export const jobEventDetail = ({ scheduled_at, with_whom, body }: JobEvent): string =>
  dotted(scheduled_at && formatClockTime(scheduled_at), with_whom, body);

/** "Mon 3" */
export const formatWeekdayDay = (instant: string): string =>
  labelText('en-GB', instant, { weekday: 'short', day: 'numeric' });
