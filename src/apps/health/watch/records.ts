import type { HealthDataKind } from '#/platform/phoneServices.ts';
import type { DayMeasures } from '../records.ts';

/** The kinds to request from the phone, in the order of the settings. */
export const watchDataKinds: readonly HealthDataKind[] = [
  'sleep',
  'heartRate',
  'steps',
  'exercise',
];

/** Nights and days exactly as the phone returned them: only the phone and the server know their format. */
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
  /** "watch" if the night was recorded by the watch. */
  sleep_source: string | null;
}

export interface WatchSummary {
  /** The number of nights and days on the server. */
  sleeps: number;
  days: number;
  last_day: string | null;
  /** The instant of the newest upload. */
  watch_synced_at: string | null;
}

const nightsInARequest = 100;
const daysInARequest = 62;

/** One request each; at least one, so that the server is notified of a read that found nothing. */
export function uploadChunks({ sleep, days }: WatchReadings): WatchReadings[] {
  const length = Math.ceil(
    Math.max(1, sleep.length / nightsInARequest, days.length / daysInARequest),
  );
  return Array.from({ length }, (_chunk, index) => ({
    sleep: sleep.slice(index * nightsInARequest, (index + 1) * nightsInARequest),
    days: days.slice(index * daysInARequest, (index + 1) * daysInARequest),
  }));
}
