/*
 * Checks the bodies of drink requests and hands them to the functions that store events. A new
 * drink may omit its start, which then becomes the current instant. Coffee can also be written as
 * a count for a whole day.
 */
import * as z from 'zod/mini';
import type { Coffee, WaterDrink } from '#/apps/health/records.ts';
import { readBody } from '../../requests.ts';
import * as field from '../../schemas.ts';
import type { EventRules, HealthRoutes } from '../area.ts';
import { addEvent, changeEvent } from '../events.ts';
import { dayOfPath } from '../refusals.ts';
import { drinkSize } from '../settings.ts';
import { setCoffeeCount } from './drinks.ts';

const started_at = z.optional(field.instant);
const water = z.object({ started_at, details: z.object({ amount_ml: drinkSize }) });
const coffee = z.object({ started_at, details: z.object({ drink: field.name(80) }) });
const coffeeCount = z.object({ count: z.int().check(z.gte(0), z.lte(100)) });

export const waterRules: EventRules<WaterDrink> = {
  create: async (health, c) =>
    addEvent<WaterDrink>(health, { type: 'water', ...(await readBody(c, water)) }),
  // `z.partial` reaches the top level only: `details` can be left out, but if it is sent, it must
  // be complete, as it replaces the stored one.
  change: async (health, drink, c) =>
    changeEvent(health, drink, await readBody(c, z.partial(water))),
};

export const coffeeRules: EventRules<Coffee> = {
  create: async (health, c) =>
    addEvent<Coffee>(health, { type: 'coffee', ...(await readBody(c, coffee)) }),
  change: async (health, cup, c) => changeEvent(health, cup, await readBody(c, z.partial(coffee))),
};

export const coffeeCountRoutes: HealthRoutes = (api, healthOf) => {
  api.put('/days/:day/coffee', async (c) => {
    const { count } = await readBody(c, coffeeCount);
    // Zero removes the day's coffees, and the limit of 100 bounds how many events one request can
    // add.
    setCoffeeCount(healthOf(c), dayOfPath(c), count);
    return c.json({ data: { count } });
  });
};
