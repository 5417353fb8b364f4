import { type Coffee, eventsOfType } from '#/apps/health/records.ts';
import { instantAt } from '../../days.ts';
import type { Health, LivedDay } from '../area.ts';
import { addEvent, removeEvent } from '../events.ts';
import { livedDays } from '../livedDays.ts';
import { refuse, todayOf } from '../refusals.ts';

export function drinksOfDay({ events }: LivedDay) {
  const coffee_at = eventsOfType(events, 'coffee').map((coffee) => coffee.started_at);
  const water = eventsOfType(events, 'water');
  const water_ml = water.reduce((sum, drink) => sum + drink.details.amount_ml, 0);
  return { totals: { water_ml, coffee_count: coffee_at.length }, coffee_at };
}

/** A day with water but no coffee had zero coffees; for a day without either, the count is unknown. */
export function drinksTrend(day: LivedDay) {
  const { water_ml, coffee_count } = drinksOfDay(day).totals;
  return { water_ml: water_ml || null, coffee_count: coffee_count || (water_ml ? 0 : null) };
}

/** Adds coffees, or removes the latest, until the day has this many. */
export function setCoffeeCount(health: Health, date: string, count: number): void {
  const today = todayOf(health);
  if (date > today) refuse('day_in_future');
  const coffees = livedDays(health, date, date).flatMap((day) =>
    eventsOfType(day.events, 'coffee'),
  );
  for (const coffee of coffees.slice(count)) removeEvent(health, coffee);
  // A past day's coffee has no known time. Not before the others, since the latest is removed first.
  const noon = instantAt(date, '12:00', health.zone);
  const afternoon = coffees.findLast((coffee) => coffee.started_at > noon);
  const started_at = date === today ? health.now : (afternoon?.started_at ?? noon);
  for (let cup = coffees.length; cup < count; cup++) {
    addEvent<Coffee>(health, { type: 'coffee', started_at, details: { drink: 'Coffee' } });
  }
}
