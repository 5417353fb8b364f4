/*
 * Gives a day's steps by hour, and for today joins yesterday's hours to them so that the chart can
 * cover the last 24 hours.
 */
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useHealthDay } from '../../client.ts';
import type { DayMeasures, HealthDay } from '../../records.ts';
import { type Rolled, rollToLast24Hours } from '../last24Hours.ts';

export type StepHours = Rolled<DayMeasures['steps_hours'][number]>;

export function useStepsLast24Hours(day: HealthDay | undefined): StepHours {
  const now = useNow();
  // Today in the day's own zone, which can differ from the device's date around midnight.
  const today = toIsoDate(now, day?.timezone);
  const date = day?.date ?? today;
  // Fetched just for today; an earlier day needs no hours from the day before.
  const previous = useHealthDay(addDays(date, -1), { enabled: date === today }).data;
  const hoursOf = (one: HealthDay | undefined) => one?.measures?.steps_hours ?? [];
  return rollToLast24Hours(date, day?.timezone, hoursOf(day), hoursOf(previous), now);
}
