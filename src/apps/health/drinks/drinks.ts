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

/** Other events are saved to the same path. */
export const isDrink = ({ type }: Pick<HealthEvent, 'type'>) =>
  type === 'water' || type === 'coffee';

/** It can't be changed or removed before. */
export const isSaved = ({ revision }: HealthEvent) => revision > 0;

/** Adds those that the day doesn't have yet. */
export function withDrinks(day: HealthDay, drinks: readonly (WaterDrink | Coffee)[]): HealthDay {
  const known = new Set(day.events.map(({ uuid }) => uuid));
  return withEvents(day, [...day.events, ...drinks.filter(({ uuid }) => !known.has(uuid))]);
}

export const withoutDrinks = (day: HealthDay, isGone: (drink: HealthEvent) => boolean): HealthDay =>
  withEvents(
    day,
    day.events.filter((event) => !isGone(event)),
  );

function withEvents(day: HealthDay, events: HealthEvent[]): HealthDay {
  const water = eventsOfType(events, 'water').map(({ details }) => details.amount_ml);
  const water_ml = water.reduce((sum, amount) => sum + amount, 0);
  const coffee_count = eventsOfType(events, 'coffee').length;
  return { ...day, events, totals: { ...day.totals, water_ml, coffee_count } };
}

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
