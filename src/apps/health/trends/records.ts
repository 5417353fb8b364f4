import type { Episode, GroupedLabels, HealthSettings, SleepNight, Symptom } from '../records.ts';

export interface HealthTrends {
  /** The first day with any Health record. */
  first_day: string | null;
  /** One for every requested day, oldest first. */
  days: TrendDay[];
  symptoms: Pick<Symptom, 'uuid' | 'name' | 'archived' | 'order'>[];
  levels: { uuid: string; name: string; archived: boolean; colour: number | null }[];
  medicines: { uuid: string; name: string }[];
  settings: Pick<HealthSettings, 'trackers' | 'water_goal_ml'>;
}

/** Null where nothing was recorded. */
export interface TrendDay {
  date: string;
  sleep: Pick<SleepNight, 'started_at' | 'ended_at' | 'asleep_minutes'> | null;
  naps: { started_at: string; ended_at: string }[];
  heart_rate_avg: number | null;
  heart_rate_min: number | null;
  heart_rate_max: number | null;
  steps: number | null;
  water_ml: number | null;
  coffee_count: number | null;
  /** The day's value of each level, by the level's uuid. */
  levels: Record<string, number>;
  /** The doses of each scheduled medicine. */
  medicines: { medicine_uuid: string; planned: number; taken: number }[];
  /** The names of the as-needed medicines taken. */
  as_needed: string[];
  /** The episodes that overlap the day. */
  episodes: TrendEpisode[];
}

export interface TrendEpisode
  extends Pick<Episode, 'uuid' | 'symptom_uuid' | 'started_at' | 'ended_at'> {
  grouped_labels: Pick<GroupedLabels, 'name' | 'labels'>[];
}
