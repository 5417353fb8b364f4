/*
 * Derives what the heart views show from the stored days: the last 24 hours, the mean while
 * asleep, the chart scales and the places of typed entries. rollHeartDay comes first, and its
 * result goes to typedEntries, so that hours and entries share one axis; an undefined startHour
 * means that the axis begins at midnight. The current time comes in as an argument, and the days
 * passed in are not changed.
 */
import { daysBetween } from '#/ui/dates/calendar.ts';
import { minuteOfDay } from '#/ui/dates/clock.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { multiplesOf } from '../../figures.ts';
import type { DayMeasures, HealthDay, HealthEvent } from '../../records.ts';
import { rollToLast24Hours } from '../last24Hours.ts';

export interface RolledHeartDay {
  day: HealthDay;
  startHour?: number | undefined;
}

/** Today with the hours and figures of the last 24 hours; any other day unchanged. */
export function rollHeartDay(
  day: HealthDay,
  previous: HealthDay | undefined,
  now: number,
): RolledHeartDay {
  const { hours, startHour } = rollToLast24Hours(
    day.date,
    day.timezone,
    day.measures?.heart_rate_hours ?? [],
    previous?.measures?.heart_rate_hours ?? [],
    now,
  );
  // Today may have no measures yet; yesterday's then serve as the base, and the hours, latest
  // reading and three figures are replaced below.
  const measures = day.measures ?? previous?.measures;
  if (startHour === undefined || !measures) return { day, startHour };
  // The newest reading may still be yesterday's, so both days are searched. Readings later than
  // `now` or more than 24 hours old (86,400,000 ms) are dropped, and null stands in when none is
  // left.
  const [latest = null] = [day, previous]
    .flatMap((one) => one?.measures?.heart_rate_latest ?? [])
    .filter(({ at }) => Date.parse(at) <= now && Date.parse(at) >= now - 86_400_000)
    .sort((one, other) => Date.parse(other.at) - Date.parse(one.at));
  // Without this test, an empty list would give Infinity for the low and NaN for the average.
  // Every hour weighs the same in the average: 60, 62 and 70 give 64.
  const hasHours = hours.length > 0;
  const sum = hours.reduce((sum, { avg }) => sum + avg, 0);
  const rolled = {
    ...measures,
    heart_rate_hours: hours,
    heart_rate_latest: latest,
    heart_rate_min: hasHours ? Math.min(...hours.map(({ min }) => min)) : null,
    heart_rate_avg: hasHours ? Math.round(sum / hours.length) : null,
    heart_rate_max: hasHours ? Math.max(...hours.map(({ max }) => max)) : null,
  };
  return { day: { ...day, measures: rolled }, startHour };
}

/**
 * Hours or a latest reading alone are enough. As a type guard, it also spares callers a null
 * check.
 */
export const hasHeartReadings = (measures: DayMeasures | null): measures is DayMeasures =>
  Boolean(measures?.heart_rate_hours.length || measures?.heart_rate_latest);

export function heartScale(measures: DayMeasures) {
  const values = [
    ...measures.heart_rate_hours.flatMap(({ min, max, usual_range }) => [
      min,
      max,
      usual_range?.low,
      usual_range?.high,
    ]),
    measures.heart_rate_min,
    measures.heart_rate_max,
  ].filter((value) => value != null);
  const latest = measures.heart_rate_latest?.bpm;
  // A lone latest reading serves as both ends: 72 gives a scale from 70 to 80. With no reading at
  // all, 50 to 100 keeps the chart drawable.
  if (values.length === 0) values.push(latest ?? 50, latest ?? 100);
  const low = Math.min(...values);
  const high = Math.max(...values);
  const bottom = Math.max(0, Math.floor(low / 10) * 10);
  // At least 10 above the bottom: a flat 70 gives 70 to 80 instead of a scale without height.
  const top = Math.max(bottom + 10, Math.ceil(high / 10) * 10);
  // The step grows with the range in tens: 52 to 118 is 66 beats, 66 / 30 rounds up to 3, and the
  // step is 30.
  const step = Math.max(10, Math.ceil((high - low) / 30) * 10);
  return { bottom, top, lines: multiplesOf(step, bottom, top) };
}

/** The mean of the hours that overlap the night, weighted by how much of each was slept. */
export function heartWhileAsleep(day: HealthDay, previous: HealthDay | undefined): number | null {
  // Minutes from the start of `day`, negative for the evening before: 23:00 is -1440 + 1380 = -60.
  const minuteOf = (instant: string) =>
    daysBetween(day.date, toIsoDate(instant, day.timezone)) * 1440 +
    minuteOfDay(instant, day.timezone);
  // A segment without an end gets no length, so it adds nothing to the mean.
  const segments = (day.totals.sleep?.segments ?? []).map(({ started_at, ended_at }) => ({
    from: minuteOf(started_at),
    to: minuteOf(ended_at ?? started_at),
  }));
  let minutes = 0;
  let beats = 0;
  for (const { date, measures } of previous ? [previous, day] : [day]) {
    for (const { hour, avg } of measures?.heart_rate_hours ?? []) {
      const start = daysBetween(day.date, date) * 1440 + hour * 60;
      for (const { from, to } of segments) {
        // The overlap of segment and hour, or 0 if they don't meet. Sleep from -30 to 90 takes 30,
        // 60 and 30 minutes of three hours; averages of 60, 54 and 58 then give 6780 / 120 = 56.5,
        // rounded to 57.
        const slept = Math.max(0, Math.min(to, start + 60) - Math.max(from, start));
        minutes += slept;
        beats += slept * avg;
      }
    }
  }
  return minutes > 0 ? Math.round(beats / minutes) : null;
}

/**
 * Coffee and water are named from their details. Other types use the table below, and a type
 * without an entry there shows its raw name.
 */
export function healthEventTitle(event: HealthEvent): string {
  if (event.type === 'coffee') return event.details.drink;
  if (event.type === 'water') return `${event.details.amount_ml} ml water`;
  return eventTitles[event.type] ?? event.type;
}

const eventTitles = {
  episode: 'Episode',
  sleep: 'Sleep',
  moment: 'Feeling moment',
  level: 'Level reading',
};

export interface TypedEntry {
  event: HealthEvent;
  /** Its position along the chart, from 0 to 1439. */
  minute: number;
  /** Raised, so that it doesn't cover the previous entry. */
  stacked: boolean;
}

/** The user's own entries of a day, placed on the chart's time axis. */
export function typedEntries({ day, startHour }: RolledHeartDay): TypedEntry[] {
  // The minute of the day at the left edge. With a startHour of 14 the axis begins at 15:00,
  // minute 900, and the hour from 14:00 comes last.
  const first = startHour === undefined ? 0 : (startHour + 1) * 60;
  // `filter` makes a new array, so sorting leaves `day.events` as it was. The loop needs this
  // order, as it compares each entry with the one before.
  const typed = day.events
    .filter(({ type, source }) => type !== 'sleep' && source !== 'watch')
    .sort((one, other) => Date.parse(one.started_at) - Date.parse(other.started_at));
  const entries: TypedEntry[] = [];
  for (const event of typed) {
    // Adding 1440 keeps the remainder from going negative: with the edge at 900, 14:30 gives (870
    // - 900 + 1440) % 1440 = 1410.
    const minute = (minuteOfDay(event.started_at, day.timezone) - first + 1440) % 1440;
    const before = entries.at(-1);
    // Two neighbours are never both raised: entries at 600, 640 and 700 come out low, raised and
    // low.
    const stacked = before !== undefined && !before.stacked && minute - before.minute < 75;
    entries.push({ event, minute, stacked });
  }
  return entries;
}

export function historyScale(values: readonly number[]) {
  // Leaves at least 5 beats of room at each end, then rounds outwards to tens. No values give 40
  // to 140; a low of 42 and a high of 158 give 30 to 170.
  const bottom = Math.floor((Math.min(50, ...values) - 5) / 10) * 10;
  const top = Math.ceil((Math.max(130, ...values) + 5) / 10) * 10;
  // Lines are counted up from the bottom and keep off both edges: on 40 to 140 they fall at 70,
  // 100 and 130.
  return { bottom, top, lines: multiplesOf(30, 1, top - bottom - 1).map((up) => bottom + up) };
}
