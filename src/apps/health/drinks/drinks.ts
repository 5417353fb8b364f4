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

/** The day as it was read, with drinks that are on their way, and without those that are being removed. */
export function withDrinks(
  day: HealthDay,
  coming: readonly (WaterDrink | Coffee)[],
  going: readonly HealthEvent[],
): HealthDay {
  if (coming.length === 0 && going.length === 0) return day;
  const { water_ml, coffee_count } = day.totals;
  const [more, less] = [amountsOf(coming), amountsOf(going)];
  return {
    ...day,
    events: [...day.events.filter((event) => !going.includes(event)), ...coming],
    totals: {
      ...day.totals,
      water_ml: water_ml + more.water - less.water,
      coffee_count: coffee_count + more.coffees - less.coffees,
    },
  };
}

const amountsOf = (drinks: readonly HealthEvent[]) => ({
  water: eventsOfType(drinks, 'water').reduce((sum, { details }) => sum + details.amount_ml, 0),
  coffees: eventsOfType(drinks, 'coffee').length,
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
