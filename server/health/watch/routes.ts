/*
 * Serves the watch's data: a summary, figures by day, upload and removal. An upload goes through
 * `storeReadings`, and the summary is then read afresh for the answer. For the list of days,
 * `watchDays` joins the measured figures with the night that ended on each day. `sleepRules` holds
 * how a sleep event is created from a request and changed by one.
 */
import * as z from 'zod/mini';
import type { SleepEvent } from '#/apps/health/records.ts';
import type { WatchDay } from '#/apps/health/watch/records.ts';
import { readBody, readQuery } from '../../requests.ts';
import type { EventRules, Health, HealthRoutes } from '../area.ts';
import { spanQuery } from '../dayRoutes.ts';
import { addEvent, changeEvent } from '../events.ts';
import { livedDays } from '../livedDays.ts';
import { readingsBody, typedSleep } from './bodies.ts';
import { Measures } from './measures.ts';
import { nightsOf } from './nights.ts';
import { removeReadings, storeReadings, watchSummary } from './uploads.ts';

export const watchRoutes: HealthRoutes = (api, healthOf) => {
  api.get('/watch', (c) => c.json({ data: watchSummary(healthOf(c)) }));

  api.get('/watch/days', (c) => {
    const { from, to } = readQuery(c, spanQuery);
    return c.json({ data: { days: watchDays(healthOf(c), from, to) } });
  });

  api.put('/watch/readings', async (c) => {
    // The body is read in full before anything is stored, so a refused body leaves the stored
    // readings as they were.
    const readings = await readBody(c, readingsBody);
    storeReadings(healthOf(c), readings);
    return c.json({ data: watchSummary(healthOf(c)) });
  });

  api.delete('/watch', (c) => {
    removeReadings(healthOf(c));
    return c.body(null, 204);
  });
};

export const sleepRules: EventRules<SleepEvent> = {
  // The body is spread last, so details that it contains replace the empty ones.
  create: async (health, c) =>
    addEvent<SleepEvent>(health, {
      type: 'sleep',
      details: {},
      ...(await readBody(c, typedSleep)),
    }),
  change: async (health, sleep, c) =>
    changeEvent(health, sleep, await readBody(c, z.partial(typedSleep))),
};

/** Only the days with data from the watch. */
function watchDays(health: Health, from: string, to: string): WatchDay[] {
  const measures = new Measures(health);
  const sleepOf = nightsOf(health);
  return livedDays(health, from, to).flatMap((day) => {
    const figures = measures.figures(day.date);
    // The parts of a night are in order of their start, so the earliest one gives the source. Naps
    // don't count here.
    const sleep_source = sleepOf(day).night?.segments[0]?.source ?? null;
    // A day without figures is still listed if its night came from the watch; its measures are
    // then null.
    if (!figures && sleep_source !== 'watch') return [];
    return { day: day.date, sleep_source, ...(figures ?? nothingMeasured) };
  });
}

const nothingMeasured = {
  steps: null,
  heart_rate_min: null,
  heart_rate_avg: null,
  heart_rate_max: null,
  exercise_sessions: [],
};
