import { minuteOfDay } from '#/ui/dates/clock.ts';
import { formatClockTime } from '#/ui/dates/dates.ts';
import {
  type Coffee,
  eventsOfType,
  type HealthDay,
  type HealthEvent,
  type WaterDrink,
} from '../records.ts';

export type DrinkKind = 'water' | 'coffee';

/** In the order they were drunk. */
export const drinksOf = <Kind extends DrinkKind>(day: HealthDay, kind: Kind) =>
  eventsOfType(
    day.events.toSorted((one, other) => Date.parse(one.started_at) - Date.parse(other.started_at)),
    kind,
  );

/** A drink that is on its way to the server. */
export const unsavedDrink = (uuid: string, sent: NewDrink) =>
  ({ ...sent, uuid, ended_at: null, source: 'app', revision: 0 }) as WaterDrink | Coffee;

export type NewDrink = Pick<WaterDrink | Coffee, 'type' | 'started_at' | 'details'>;

/** The day with these events instead. Its totals are those that were read, with the difference. */
export function withEvents(day: HealthDay, events: HealthEvent[]): HealthDay {
  const [before, after] = [amountsOf(day.events), amountsOf(events)];
  const { water_ml, coffee_count } = day.totals;
  const totals = {
    ...day.totals,
    water_ml: water_ml + after.water - before.water,
    coffee_count: coffee_count + after.coffees - before.coffees,
  };
  return { ...day, events, totals };
}

const amountsOf = (events: readonly HealthEvent[]) => ({
  water: eventsOfType(events, 'water').reduce((sum, { details }) => sum + details.amount_ml, 0),
  coffees: eventsOfType(events, 'coffee').length,
});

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
