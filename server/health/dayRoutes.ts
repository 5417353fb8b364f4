/*
 * Answers for days and trends, each built by merging what the areas contribute. Both paths turn
 * the requested range into lived days once and pass the whole list to each area, so that an area
 * can read its records before the first day is asked for. Each day starts from empty values, which
 * the shares then replace. An area that offers nothing therefore leaves a complete answer behind.
 */
import * as z from 'zod/mini';
import type { HealthDay } from '#/apps/health/records.ts';
import type { HealthTrends, TrendDay } from '#/apps/health/trends/records.ts';
import { dayIn } from '../days.ts';
import { readQuery } from '../requests.ts';
import * as field from '../schemas.ts';
import type { Health, HealthRoutes } from './area.ts';
import { allEvents } from './events.ts';
import { allDoses } from './intakes.ts';
import { livedDays } from './livedDays.ts';
import { dayOfPath } from './refusals.ts';
import { settingsOf } from './settings.ts';

export const spanQuery = z.object({ from: field.day, to: field.day });

/** Answers that are combined from the parts of all areas. */
export const dayRoutes: HealthRoutes = (api, healthOf) => {
  api.get('/days', (c) => {
    const { from, to } = readQuery(c, spanQuery);
    return c.json({ data: { days: healthDays(healthOf(c), from, to) } });
  });

  api.get('/days/:day', (c) => {
    const date = dayOfPath(c);
    return c.json({ data: healthDays(healthOf(c), date, date)[0] });
  });

  api.get('/trends', (c) => {
    const { from, to } = readQuery(c, spanQuery);
    return c.json({ data: trends(healthOf(c), from, to) });
  });
};

function healthDays(health: Health, from: string, to: string): HealthDay[] {
  const days = livedDays(health, from, to);
  // Yields one function per area that has a `day`; the empty list makes `flatMap` skip the others.
  const shares = health.areas.flatMap((area) => area.day?.(health, days) ?? []);
  return days.map((day) => {
    const answer: HealthDay = {
      date: day.date,
      timezone: health.zone,
      events: day.events,
      totals: { water_ml: 0, coffee_count: 0, sleep: null },
      coffee_at: [],
      measures: null,
      symptoms: [],
    };
    for (const shareOf of shares) {
      const share = shareOf(day);
      // `Object.assign` replaces whole members, so `totals` is merged on its own: a share with
      // just `water_ml` and `coffee_count` keeps the `sleep` of another area. Where two areas
      // return the same member, the later one in `areas` wins.
      Object.assign(answer, share, { totals: { ...answer.totals, ...share.totals } });
    }
    return answer;
  });
}

export function trends(health: Health, from: string, to: string): HealthTrends {
  const days = livedDays(health, from, to);
  const shares = health.areas.flatMap((area) => area.trends?.(health, days) ?? []);
  const { trackers, water_goal_ml } = settingsOf(health);
  const firstEvent = earliest(allEvents(health).map((event) => event.started_at));
  // `first_day` can lie before `from`, because events and doses are read without the range.
  const answer: HealthTrends = {
    first_day: earliest([
      firstEvent && dayIn(firstEvent, health.zone),
      earliest(allDoses(health).map((dose) => dose.day)),
      ...shares.map((share) => share.firstDay),
    ]),
    days: days.map((day) =>
      Object.assign({ date: day.date }, nothingRecorded, ...shares.map((share) => share.day(day))),
    ),
    symptoms: [],
    levels: [],
    medicines: [],
    settings: { trackers, water_goal_ml },
  };
  return Object.assign(answer, ...shares.map((share) => share.lists));
}

/**
 * The days share these lists and the `levels` object, so a share must bring its own instead of
 * adding to them.
 */
const nothingRecorded: Omit<TrendDay, 'date'> = {
  sleep: null,
  naps: [],
  heart_rate_avg: null,
  heart_rate_min: null,
  heart_rate_max: null,
  steps: null,
  water_ml: null,
  coffee_count: null,
  levels: {},
  medicines: [],
  as_needed: [],
  episodes: [],
};

/**
 * Compares as text, so the times in one call need the same format. Empty entries are skipped.
 */
function earliest(times: (string | null | undefined)[]): string | null {
  let first: string | null = null;
  for (const time of times) if (time && (first === null || time < first)) first = time;
  return first;
}
