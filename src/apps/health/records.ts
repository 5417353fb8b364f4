/** The records that all areas of Health share. Days are strings like 2026-03-09, instants ISO strings. */

import type { FlareLevel } from '#/platform/phoneServices.ts';

interface EventOf<Type extends string, Details> {
  uuid: string;
  type: Type;
  /** Increases with every change; an edit includes the revision that it is based on. */
  revision: number;
  /** "watch" if a phone has uploaded it. */
  source: string;
  started_at: string;
  ended_at: string | null;
  details: Details;
}

/** One occurrence of a symptom, open until it has an `ended_at`. */
export interface Episode extends EventOf<'episode', EpisodeDetails> {
  symptom_uuid: string;
  /** How bad it is now, from 1 to 10. */
  intensity: number | null;
  peak: number | null;
  /** The local day of the start; only in lists of episodes. */
  local_date?: string;
}

export interface EpisodeDetails {
  place: EpisodePlace | null;
  /** Every reading, in the order taken. */
  intensity_updates: { at: string; intensity: number }[];
  grouped_labels: GroupedLabels[];
  note: string | null;
}

/** A place on the body map, or one outside it, whose key is its name in lower case. */
export interface EpisodePlace {
  key: string;
  name: string;
  icon?: string | null;
}

/** The tags chosen from one group, under the name that the group had then. */
export interface GroupedLabels {
  group_uuid: string;
  name: string;
  labels: string[];
}

export type WaterDrink = EventOf<'water', { amount_ml: number }>;
export type Coffee = EventOf<'coffee', { drink: string }>;

/** A nap, or one unbroken part of a night. */
export type SleepEvent = EventOf<'sleep', { stage_spans?: StageSpan[] }>;
export type SleepStage = 'deep' | 'rem' | 'light' | 'awake';

export interface StageSpan {
  stage: SleepStage;
  started_at: string;
  ended_at: string;
}

export type MomentEvent = EventOf<
  'moment',
  { feeling_uuid: string; tag_uuids: string[]; note: string | null; arrived: string }
>;

/** One value, from 0 to 100, of one level at one instant. */
export type LevelReading = EventOf<
  'level',
  { level_uuid: string; value: number; moment_uuid?: string | null; arrived: string }
>;

export type HealthEvent = Episode | WaterDrink | Coffee | SleepEvent | MomentEvent | LevelReading;
export type HealthEventType = HealthEvent['type'];
export type EventOfType<Type extends HealthEventType> = Extract<HealthEvent, { type: Type }>;

export function eventsOfType<Type extends HealthEventType>(
  events: readonly HealthEvent[],
  type: Type,
): EventOfType<Type>[] {
  return events.filter((event): event is EventOfType<Type> => event.type === type);
}

export interface HealthEventChange {
  started_at?: string;
  /** Null reopens an episode. */
  ended_at?: string | null;
  /** Always complete. */
  details?: HealthEvent['details'];
  /** A new reading of an episode; the server sets its time. */
  intensity_update?: { intensity: number };
}

export interface HealthDay {
  date: string;
  /** The zone that the day was computed in. */
  timezone: string;
  /** Sorted by start. */
  events: HealthEvent[];
  totals: { water_ml: number; coffee_count: number; sleep: SleepNight | null };
  coffee_at: string[];
  measures: DayMeasures | null;
  /** All of the user's, including archived ones. */
  symptoms: DaySymptom[];
}

/** The night that ended on a day. */
export interface SleepNight {
  started_at: string;
  ended_at: string;
  asleep_minutes: number;
  awake_minutes: number;
  details: { stages?: { deep_minutes: number; rem_minutes: number; light_minutes: number } };
  segments: SleepEvent[];
}

/** What a watch measured on a day; heart rates are in beats per minute. */
export interface DayMeasures {
  /** One for each local hour that has readings. */
  heart_rate_hours: HeartHour[];
  heart_rate_latest: HeartReading | null;
  heart_rate_min: number | null;
  heart_rate_avg: number | null;
  heart_rate_max: number | null;
  raised: RaisedStretch[];
  steps: number | null;
  steps_hours: { hour: number; steps: number }[];
  exercise_sessions: WatchExerciseSession[];
}

export interface HeartHour {
  hour: number;
  min: number;
  avg: number;
  max: number;
  usual_range?: { low: number; high: number } | null;
  raised: boolean;
}

export interface HeartReading {
  at: string;
  bpm: number;
}

/** At least 20 beats above the day's median, for ten minutes. */
export interface RaisedStretch {
  started_at: string;
  ended_at: string;
  peak: number;
}

export interface WatchExerciseSession {
  external_id: string;
  /** An activity's name in camel case or with underscores. */
  kind: string;
  started_at: string;
  minutes: number;
}

export interface HealthSettings {
  water_goal_ml: number;
  /** One to four, in the user's order. */
  water_containers: WaterContainer[];
  trackers: { water: boolean; coffee: boolean; sleep: boolean };
}

export interface WaterContainer {
  name: string;
  size_ml: number;
  icon: string;
}

export interface Symptom {
  uuid: string;
  name: string;
  order: number;
  archived: boolean;
  icon: string;
  groups: TagGroup[];
  reminders: { daily: boolean; daily_time: string; evening: boolean; two_hour: boolean };
  /** Null means the defaults. */
  flare_reminders: FlareReminders | null;
  /** The word for an episode in all texts. */
  episode_word: string;
  history_range: '6m' | '1y' | 'all';
  several_at_once: boolean;
  /** Where episodes are placed: nowhere, on "body", or on the body part with this key. */
  map: string | null;
  /** The tag group that lists the places outside the body map. */
  place_group_uuid: string | null;
  /** Read-only. */
  open_episodes: Episode[];
}

export interface DaySymptom extends Symptom {
  episodes: Episode[];
}

export interface TagGroup {
  uuid: string;
  name: string;
  icon: string;
  tags: { label: string; icon: string | null }[];
}

export interface FlareReminders {
  enabled: boolean;
  level: FlareLevel;
  vibrate: boolean;
  quiet_from: string;
  quiet_to: string;
  ask_again: boolean;
}
