import { minuteOfDay } from '#/ui/dates/clock.ts';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { eventsOfType, type HealthDay } from '../records.ts';

export type DrinkKind = 'water' | 'coffee';

/** In the order they were drunk. */
export const drinksOf = <Kind extends DrinkKind>(day: HealthDay, kind: Kind) =>
  eventsOfType(
    day.events.toSorted((one, other) => Date.parse(one.started_at) - Date.parse(other.started_at)),
    kind,
  );

/** Each drink of water with the day's total before and after it. */
export function runningTotals(day: HealthDay) {
  let total = 0;
  return drinksOf(day, 'water').map(({ uuid, started_at, details }) => {
    total += details.amount_ml;
    return {
      uuid,
      minute: minuteOfDay(started_at, day.timezone),
      time: formatClockTime(started_at, day.timezone),
      before: total - details.amount_ml,
      total,
    };
  });
}

/** The water due by a minute of the day: nothing before 09:00, all of it by 21:00. */
export const evenPaceTarget = (goal: number, minute: number): number =>
  goal * Math.min(1, Math.max(0, (minute - 540) / 720));

export const mostWaterGoal = 20_000;

export const goalWithinLimits = (millilitres: number): number =>
  Math.min(mostWaterGoal, Math.max(1, Math.round(millilitres)));
