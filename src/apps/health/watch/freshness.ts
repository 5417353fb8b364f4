/*
 * Works out how recent the watch's readings are, from days, nights and a summary that the caller
 * has already fetched. `newestHeartDate` comes first: it names the day to fetch as `heartDay`,
 * which `watchFreshness` then needs for the time of the newest heart rate. Nothing here fetches or
 * keeps state.
 */
import {
  addDays,
  formatClockTime,
  formatDayLabel,
  type Moment,
  toIsoDate,
} from '#/ui/dates/dates.ts';
import type { HealthDay } from '../records.ts';
import type { WatchDay, WatchSummary } from './records.ts';

export interface WatchFreshness {
  /** Whether there are readings for the last seven days. */
  hasWatch: boolean;
  /** The newest reading known. */
  newestAt: string | null;
}

export interface RecentReadings {
  date: string;
  today: HealthDay | undefined;
  days: readonly HealthDay[];
  watchDays: readonly WatchDay[];
  summary: WatchSummary | undefined;
  /** The day that `newestHeartDate` names. */
  heartDay: HealthDay | undefined;
}

/** "14:05", or "Mon 14:05" if it isn't on the reference's day. */
export function timeWithDay(instant: string, reference: Moment, zone?: string): string {
  const day = toIsoDate(instant, zone);
  const time = formatClockTime(instant, zone);
  // Both days are taken in the same zone, or an instant near midnight could get the wrong label.
  return day === toIsoDate(reference, zone) ? time : `${formatDayLabel(day).slice(0, 3)} ${time}`;
}

/**
 * Compares with null, so that a day of 0 steps still counts as a reading.
 */
export const watchDayHasReadings = (day: WatchDay): boolean =>
  day.steps != null || day.heart_rate_min != null || day.sleep_source === 'watch';

export function newestHeartDate(
  watchDays: readonly WatchDay[],
  summary: WatchSummary | undefined,
  today: string,
): string {
  const dates = watchDays.filter((day) => day.heart_rate_min != null).map(({ day }) => day);
  // ISO dates sort as text in order of time. `sort` works on the new array from `map`, not on the
  // caller's.
  return dates.sort().at(-1) ?? summary?.last_day ?? today;
}

export function watchFreshness(recent: RecentReadings): WatchFreshness {
  const { date, today, days, watchDays, summary, heartDay } = recent;
  // Seven days with `date` itself: for 10 March, the first is 4 March.
  const first = addDays(date, -6);
  // The same night may appear more than once, which changes neither the maximum nor the check
  // below.
  const nightEnds = [...days, today, heartDay]
    .flatMap((day) => day?.totals.sleep?.segments ?? [])
    .flatMap(({ source, ended_at }) => (source === 'watch' && ended_at) || []);
  // An exercise counts from its end: one that began at 14:00 and took 30 minutes gives 14:30.
  const times = [
    ...[heartDay?.measures?.heart_rate_latest?.at ?? [], nightEnds].flat().map(Date.parse),
    ...watchDays
      .flatMap((day) => day.exercise_sessions)
      .map(({ started_at, minutes }) => Date.parse(started_at) + minutes * 60_000),
  ];
  // Steps don't include a time.
  const hasSteps = [...watchDays, heartDay?.measures].some((day) => day?.steps != null);
  // Only a fallback: the upload's time is used if there are steps but no reading with a time.
  const stepsSentAt = (hasSteps && summary?.watch_synced_at) || null;
  const measures = today?.measures;
  // The length is checked first because the maximum of no times is -Infinity, which `toISOString`
  // rejects. `newestAt` may be older than the seven days that `hasWatch` covers. An instant
  // compares as text with a date: any time on the first day sorts after the bare date.
  return {
    newestAt: times.length > 0 ? new Date(Math.max(...times)).toISOString() : stepsSentAt,
    hasWatch:
      watchDays.some((day) => day.day >= first && day.day <= date && watchDayHasReadings(day)) ||
      (measures?.steps ?? measures?.heart_rate_min ?? measures?.heart_rate_latest) != null ||
      nightEnds.some((end) => end >= first),
  };
}
