/** The rules for the times of episodes, all in the device's time zone. */

import { daysBetween, daysFrom } from '#/ui/dates/calendar.ts';
import { isClockTime } from '#/ui/dates/clock.ts';
import {
  addDays,
  dayTimeToDate,
  formatClockTime,
  type Moment,
  minutesBetween,
  toIsoDate,
} from '#/ui/dates/dates.ts';
import { median } from '../figures.ts';
import type { Episode } from '../records.ts';

type Span = Pick<Episode, 'started_at' | 'ended_at'>;
/** New values: an end may also be a time of day. */
export type Times = Partial<Span>;

const hour = 3_600_000;
const timeOf = (moment: Moment) => new Date(moment).getTime();
const midnightOf = (day: string) => dayTimeToDate(day, '00:00').getTime();
export const instantAt = (day: string, time: string) => dayTimeToDate(day, time).toISOString();

/** Day 1 is the day on which it started. */
export const episodeCalendarDay = (start: Moment, at: Moment): number =>
  Math.max(1, daysBetween(toIsoDate(start), toIsoDate(at)) + 1);

/** Null until the first midnight that is at least 12 hours after the start. */
export function overnightEpisodeDay(start: Moment, at: Moment): number | null {
  const nextDay = addDays(toIsoDate(start), 1);
  const isSoon = midnightOf(nextDay) - timeOf(start) < 12 * hour;
  const counted = midnightOf(isSoon ? addDays(nextDay, 1) : nextDay);
  return timeOf(at) < counted ? null : episodeCalendarDay(start, at);
}

export function episodeDay({ started_at, ended_at }: Span, daily: boolean, now: Moment) {
  return (daily ? episodeCalendarDay : overnightEpisodeDay)(started_at, ended_at ?? now);
}

/** The days on which at least one of the episodes was open. */
export function coveredDays(episodes: readonly Span[], days: readonly string[]): string[] {
  const spans = episodes.map(({ started_at, ended_at }) => ({
    start: timeOf(started_at),
    end: ended_at === null ? Number.POSITIVE_INFINITY : timeOf(ended_at),
  }));
  return days.filter((day) => {
    const from = midnightOf(day);
    const until = midnightOf(addDays(day, 1));
    return spans.some(({ start, end }) => start < until && end > from);
  });
}

export const episodeCoversDay = (episode: Span, day: string): boolean =>
  coveredDays([episode], [day]).length > 0;

/** From the day of its start to the day of its end, or to today. */
export const episodeDays = ({ started_at, ended_at }: Span, now: Moment): string[] =>
  daysFrom(toIsoDate(started_at), episodeCalendarDay(started_at, ended_at ?? now));

export function dailyPeaks(episode: Episode, now: Moment) {
  const peaks = new Map<string, number>();
  for (const { at, intensity } of episode.details.intensity_updates) {
    const day = toIsoDate(at);
    peaks.set(day, Math.max(intensity, peaks.get(day) ?? 0));
  }
  return episodeDays(episode, now).map((day) => ({ day, peak: peaks.get(day) ?? null }));
}

export function lastReadingToday({ details }: Episode, now: Moment): number | null {
  const today = toIsoDate(now);
  return details.intensity_updates.findLast(({ at }) => toIsoDate(at) === today)?.intensity ?? null;
}

/** Now, but not before the start, which a server with a fast clock may have set. */
export const nowWithin = ({ started_at }: Span): string =>
  new Date(Math.max(Date.now(), timeOf(started_at))).toISOString();

/** The first instant from the start on at which the clock shows `time`. */
export function endTimeOnDay({ started_at }: Pick<Span, 'started_at'>, time: string): string {
  const startTime = formatClockTime(started_at);
  if (time === startTime) return started_at;
  return instantAt(addDays(toIsoDate(started_at), time < startTime ? 1 : 0), time);
}

/**
 * The time itself for `correctedTimes`, unless that would shorten an episode of a day or more to hours. `knownStart` is
 * the start before it was corrected: an episode entered a day late hasn't lasted since then.
 */
export function correctedEnd(
  episode: Span,
  time: string,
  now: Moment,
  knownStart: Moment = episode.started_at,
): string {
  const { started_at, ended_at } = episode;
  const length = ended_at
    ? timeOf(ended_at) - timeOf(started_at)
    : timeOf(now) - timeOf(knownStart);
  if (length < 24 * hour) return time;
  if (ended_at) return instantAt(toIsoDate(ended_at), time);
  return instantAt(addDays(toIsoDate(now), time > formatClockTime(now) ? -1 : 0), time);
}

/** The same clock time on another day. */
export function onDay(instant: string, day: string): string {
  const moment = new Date(instant);
  moment.setDate(moment.getDate() + daysBetween(toIsoDate(instant), day));
  return moment.toISOString();
}

/**
 * What follows from a correction: the end moves to another day with its start, or if it would be before that. A time of
 * day, such as "23:55", is the first from the start on, which may have been corrected since it was typed.
 */
export function correctedTimes(episode: Span, to: Times): Times {
  const { started_at: before, ended_at: end } = episode;
  const { started_at = before } = to;
  const days = daysBetween(toIsoDate(before), toIsoDate(started_at));
  const { ended_at = end && onDay(end, addDays(toIsoDate(end), days)) } = to;
  if (!ended_at) return to;
  const isTime = isClockTime(ended_at);
  if (!isTime && timeOf(ended_at) >= timeOf(started_at)) return { ...to, ended_at };
  const time = isTime ? ended_at : formatClockTime(ended_at);
  return { ...to, ended_at: endTimeOnDay({ started_at }, time) };
}

export function thirtyDayFigures(episodes: readonly Span[], day: string) {
  const first = addDays(day, -29);
  const counted = episodes.filter((episode) => {
    const start = toIsoDate(episode.started_at);
    return (start >= first && start <= day) || episodeCoversDay(episode, first);
  });
  const lengths = counted.flatMap(({ started_at, ended_at }) =>
    ended_at ? minutesBetween(started_at, ended_at) : [],
  );
  return {
    count: counted.length,
    usual: median(lengths),
    longest: lengths.length ? Math.max(...lengths) : null,
    clear: 30 - coveredDays(counted, daysFrom(first, 30)).length,
  };
}
