/*
 * Rolls a day's heart readings into the last 24 hours, enabling the read of the previous day only
 * while `day` is today in its own zone.
 */
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useHealthDay } from '../../client.ts';
import type { HealthDay } from '../../records.ts';
import { rollHeartDay } from './heartDay.ts';

export function useRollingHeartDay(day: HealthDay) {
  const now = useNow();
  const enabled = day.date === toIsoDate(now, day.timezone);
  return rollHeartDay(day, useHealthDay(addDays(day.date, -1), { enabled }).data, now);
}
