import type { HealthDataKind } from '#/platform/phoneServices.ts';
import type { DayMeasures } from '../records.ts';

/** What is asked of the phone, in the order that the settings list it. */
export const watchDataKinds: readonly HealthDataKind[] = [
  'sleep',
  'heartRate',
  'steps',
  'exercise',
];

/** Nights and days exactly as the phone gave them: only it and the server know their shape. */
export interface WatchReadings {
  sleep: unknown[];
  days: unknown[];
}

export interface WatchDay
  extends Pick<
    DayMeasures,
    'steps' | 'heart_rate_min' | 'heart_rate_avg' | 'heart_rate_max' | 'exercise_sessions'
  > {
  day: string;
  /** "watch" when the night came from the watch. */
  sleep_source: string | null;
}

export interface WatchSummary {
  /** How many nights and days the server holds. */
  sleeps: number;
  days: number;
  last_day: string | null;
  /** The instant of the newest upload. */
  watch_synced_at: string | null;
}

const nightsInARequest = 100;
const daysInARequest = 62;

/** One request's worth each; at least one, so that the server hears of a read that found nothing. */
export function uploadChunks({ sleep, days }: WatchReadings): WatchReadings[] {
  const length = Math.ceil(
    Math.max(1, sleep.length / nightsInARequest, days.length / daysInARequest),
  );
  return Array.from({ length }, (_chunk, index) => ({
    sleep: sleep.slice(index * nightsInARequest, (index + 1) * nightsInARequest),
    days: days.slice(index * daysInARequest, (index + 1) * daysInARequest),
  }));
}
