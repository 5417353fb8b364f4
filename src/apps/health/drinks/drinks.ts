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
export const unsavedDrink = <Drink extends WaterDrink | Coffee>(
  uuid: string,
  type: Drink['type'],
  started_at: string,
  details: Drink['details'],
) => ({ uuid, type, started_at, ended_at: null, details, source: 'app', revision: 0 }) as Drink;

/** It can't be changed or removed before. */
export const isSaved = ({ revision }: HealthEvent) => revision > 0;

/** Adds those that the day doesn't have yet. */
export function withDrinks(day: HealthDay, drinks: readonly (WaterDrink | Coffee)[]): HealthDay {
  const known = new Set(day.events.map(({ uuid }) => uuid));
  const added = drinks.filter(({ uuid }) => !known.has(uuid));
  return { ...day, events: [...day.events, ...added], totals: totalsWith(day, added, 1) };
}

export function withoutDrinks(day: HealthDay, isGone: (drink: HealthEvent) => boolean): HealthDay {
  const events = day.events.filter((event) => !isGone(event));
  return events.length === day.events.length
    ? day
    : { ...day, events, totals: totalsWith(day, day.events.filter(isGone), -1) };
}

function totalsWith({ totals }: HealthDay, drinks: readonly HealthEvent[], sign: 1 | -1) {
  const changed = { ...totals };
  for (const drink of drinks) {
    if (drink.type === 'water') changed.water_ml += sign * drink.details.amount_ml;
    if (drink.type === 'coffee') changed.coffee_count += sign;
  }
  return changed;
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
