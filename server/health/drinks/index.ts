/*
 * Connects water and coffee to the rest of Health; their day and trend parts need no preparation,
 * since they use the day's events alone.
 */
import type { HealthArea } from '../area.ts';
import { drinksOfDay, drinksTrend } from './drinks.ts';
import { coffeeCountRoutes, coffeeRules, waterRules } from './routes.ts';
import { writeSampleDrinks } from './sample.ts';

/** Water and coffee. Each drink is an event. */
export const drinks: HealthArea = {
  routes: [coffeeCountRoutes],
  events: { water: waterRules, coffee: coffeeRules },
  day: () => drinksOfDay,
  trends: () => ({ day: drinksTrend }),
  samples: { 'health-drinks': writeSampleDrinks },
};
