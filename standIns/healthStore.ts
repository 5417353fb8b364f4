/*
 * Makes up what a watch would have recorded between two moments, in the form in which readings are
 * uploaded. It lists the dates, derives a night and a day for each, and returns just the kinds
 * that are allowed. The times vary by date through `chanceAt`.
 */
import type { HealthDataKind } from '#/platform/phoneServices.ts';
import { daysBetween, daysFrom, weekdayOf } from '#/ui/dates/calendar.ts';
import { addDays, dayTimeToDate, type Moment, toIsoDate } from '#/ui/dates/dates.ts';
import type { UploadedReadings } from '#server/health/watch/bodies.ts';
import { chanceAt, madeUpDay, madeUpNight } from '#server/health/watch/madeUpReadings.ts';

/** What a watch has recorded: whole nights and days, always the same for the same date. */
export function readHealthStore(
  from: Moment,
  to: Moment,
  allowed: readonly HealthDataKind[],
): UploadedReadings {
  const first = toIsoDate(from);
  // Both ends count: from the 3rd to the 5th is a difference of 2, so 3 dates.
  const dates = daysFrom(first, daysBetween(first, toIsoDate(to)) + 1);
  const present = new Date(to).toISOString();
  // Leaves out a night that hasn't ended yet. Both are ISO strings in UTC, so comparing them as
  // text compares the times.
  const nights = dates.map(nightBefore).filter(({ ended_at }) => ended_at <= present);
  const days = dates.map((date) => {
    const { heart_rate, steps, exercise_sessions, day, started_at } = madeUpDay({
      date,
      start: at(date, '00:00'),
      until: date === dates.at(-1) ? present : at(addDays(date, 1), '00:00'),
      sleep: [nightBefore(date), nightBefore(addDays(date, 1))],
      run:
        weekdayOf(date) % 3 === 1
          ? { started_at: at(date, '18:00', 10), ended_at: at(date, '18:40', 10) }
          : null,
    });
    // A kind that isn't allowed is absent, not empty, as spreading `false` adds nothing.
    return {
      day,
      started_at,
      ...(allowed.includes('heartRate') && { heart_rate }),
      ...(allowed.includes('steps') && { steps }),
      ...(allowed.includes('exercise') && { exercise_sessions }),
    };
  });
  return {
    sleep: allowed.includes('sleep') ? nights.map(madeUpNight) : [],
    days: allowed.some((kind) => kind !== 'sleep') ? days : [],
  };
}

const nightBefore = (date: string) => ({
  started_at: at(addDays(date, -1), '22:45', 70),
  ended_at: at(date, weekdayOf(date) >= 5 ? '08:00' : '06:40', 40),
});

/** A time of a day, or up to `leeway` minutes later. */
function at(date: string, time: string, leeway = 0): string {
  // With a leeway of 70 and a chance of 0.5, 35 minutes are added, so 22:45 becomes 23:20.
  const sharp = dayTimeToDate(date, time).getTime();
  return new Date(sharp + Math.floor(chanceAt(sharp) * leeway) * 60_000).toISOString();
}
