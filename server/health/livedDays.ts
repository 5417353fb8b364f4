import type { HealthEvent } from '#/apps/health/records.ts';
import { boundsOfDay, daysFromTo } from '../days.ts';
import type { Health, LivedDay } from './area.ts';
import { allEvents, byStart } from './events.ts';

/** Every day from `from` to `to`, with its bounds in the requested time zone and its events. */
export function livedDays(health: Health, from: string, to: string): LivedDay[] {
  const { start } = boundsOfDay(from, health.zone);
  const { end } = boundsOfDay(to, health.zone);
  const events = allEvents(health)
    .filter((event) => filedAt(event) >= start && filedAt(event) < end)
    .sort((one, other) => Date.parse(filedAt(one)) - Date.parse(filedAt(other)));
  // One pass over the events, however many days there are.
  return daysFromTo(from, to).map((date) => {
    const bounds = boundsOfDay(date, health.zone);
    const next = events.findIndex((event) => filedAt(event) >= bounds.end);
    const own = events.splice(0, next < 0 ? events.length : next);
    return { date, ...bounds, events: own.sort(byStart) };
  });
}

/** A night belongs to the day on which the user gets up. */
const filedAt = ({ type, started_at, ended_at }: HealthEvent): string =>
  type === 'sleep' ? (ended_at ?? started_at) : started_at;
