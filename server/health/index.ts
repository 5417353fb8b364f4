/*
 * Joins the health areas into one family for the server, with their routes and sample writers.
 * Areas work with a `Health` instead of the services: `healthOf` builds it from the store, the
 * user, the time and the time zone. Requests, samples and the trends for other families all go
 * through it.
 */
import type { HealthTrends } from '#/apps/health/trends/records.ts';
import { type Family, Refusal, type Routes, type Sample, type Services } from '../family.ts';
import { userOf } from '../requests.ts';
import * as field from '../schemas.ts';
import type { Health, HealthArea, HealthRoutes } from './area.ts';
import { healthAreas } from './areas.ts';
import { dayRoutes, spanQuery, trends } from './dayRoutes.ts';
import { deviceRoutes } from './devices.ts';
import { eventRoutes } from './eventRoutes.ts';
import { sampleCalendar } from './sampleCalendar.ts';
import { settingsRoutes } from './settings.ts';

// Before the areas' routes, so that "/medicines/devices" doesn't match the route of a medicine.
const sharedRoutes = [dayRoutes, eventRoutes, settingsRoutes, deviceRoutes];

/** Symptoms, feelings, medicines, readings and drinks, which share one list of events. */
export const health: Family = {
  routes: {
    health: [...sharedRoutes, ...healthAreas.flatMap((area) => area.routes ?? [])].map(withHealth),
  },
  samples: Object.fromEntries(healthAreas.flatMap(samplesOf)),
};

/** For other families: the data that Trends shows for these days. */
export function healthTrends(
  services: Services,
  userId: string,
  from: string,
  to: string,
): HealthTrends {
  // Callers from other families don't pass through a route, so the span is checked here.
  if (!spanQuery.safeParse({ from, to }).success) throw new Refusal(422, 'invalid_date');
  return trends(healthOf(services, userId), from, to);
}

function withHealth(addRoutes: HealthRoutes): Routes {
  // The `Health` is built when a handler asks for it. Without `tz` in the query, the zone of the
  // services applies.
  return (api, services) => addRoutes(api, (c) => healthOf(services, userOf(c), c.req.query('tz')));
}

function samplesOf({ samples = {} }: HealthArea): [string, Sample][] {
  return Object.entries(samples).map(([name, write]) => [
    name,
    (services, userId) => write(healthOf(services, userId), sampleCalendar(services)),
  ]);
}

function healthOf(services: Services, userId: string, zone = services.zone): Health {
  if (!field.zone.safeParse(zone).success) throw new Refusal(422, 'invalid_timezone');
  // Read once, so everything done with this `Health` shares the same instant.
  const now = services.now().toISOString();
  return { store: services.store, userId, now, zone, areas: healthAreas };
}
