/*
 * Serves a user's health settings and replaces them as a whole. Reading falls back to built-in
 * defaults, which aren't saved by being read; a PUT stores the validated body under one fixed key,
 * and later reads return that.
 */
import * as z from 'zod/mini';
import type { HealthSettings } from '#/apps/health/records.ts';
import { readBody } from '../requests.ts';
import * as field from '../schemas.ts';
import type { Health, HealthRoutes } from './area.ts';

export const settingsRoutes: HealthRoutes = (api, healthOf) => {
  api.get('/settings', (c) => c.json({ data: settingsOf(healthOf(c)) }));

  api.put('/settings', async (c) => {
    const settings = await readBody(c, settingsBody);
    return c.json({ data: stored(healthOf(c)).save('settings', settings) });
  });
};

export const settingsOf = (health: Health): HealthSettings =>
  stored(health).get('settings') ?? firstSettings;

const stored = ({ store, userId }: Health) =>
  store.records<HealthSettings>('health-settings', userId);

const firstSettings: HealthSettings = {
  water_goal_ml: 2000,
  water_containers: [
    { name: 'Glass', size_ml: 250, icon: 'icon:glass-water' },
    { name: 'Bottle', size_ml: 500, icon: 'icon:milk' },
  ],
  trackers: { water: true, coffee: true, sleep: true },
};

/**
 * In millilitres, both limits included.
 */
export const drinkSize = z.int().check(z.gte(1), z.lte(5000));

/**
 * No field is optional, so a client has to send the complete settings, even to switch one tracker.
 * At least one container must remain, and four is the most.
 */
const settingsBody = z.object({
  water_goal_ml: z.int().check(z.gte(1), z.lte(20_000)),
  water_containers: z
    .array(z.object({ name: field.name(40), size_ml: drinkSize, icon: field.name(200) }))
    .check(z.minLength(1), z.maxLength(4)),
  trackers: z.object({ water: z.boolean(), coffee: z.boolean(), sleep: z.boolean() }),
});
