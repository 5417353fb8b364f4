import { addDays, dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import type { TrendDay, TrendEpisode } from './records.ts';

/** A day, or a week in the year view. Every figure is the mean of the days that have one. */
export interface TrendBucket extends Record<BucketFigure, number | null> {
  date: string;
  days: readonly TrendDay[];
  levels: Record<string, number | null>;
}

/** `sleepStart` and `sleepEnd` are minutes from midnight of the day on which the user got up. */
export type BucketFigure =
  'sleepStart' | 'sleepEnd' | 'asleep' | 'heart' | 'low' | 'high' | 'steps' | 'water' | 'coffee';

type Values = readonly (number | null | undefined)[];

export function trendBuckets(days: readonly TrendDay[], weekly: boolean): TrendBucket[] {
  const size = weekly ? 7 : 1;
  return Array.from({ length: Math.ceil(days.length / size) }, (_, index) =>
    summariseBucket(days.slice(index * size, (index + 1) * size)),
  );
}

export function summariseBucket(days: readonly TrendDay[]): TrendBucket {
  const mean = (figureOf: (day: TrendDay) => Values[number]) => meanOf(days.map(figureOf));
  const spans = days.map(({ sleep, date }) => sleep && sleepSpanMinutes(sleep, date));
  const levels = new Set(days.flatMap((day) => Object.keys(day.levels)));
  return {
    date: days[0]?.date ?? '',
    days,
    sleepStart: meanOf(spans.map((span) => span?.[0])),
    sleepEnd: meanOf(spans.map((span) => span?.[1])),
    asleep: mean((day) => day.sleep?.asleep_minutes),
    heart: mean((day) => day.heart_rate_avg),
    low: mean((day) => day.heart_rate_min),
    high: mean((day) => day.heart_rate_max),
    steps: mean((day) => day.steps),
    water: mean((day) => day.water_ml),
    coffee: mean((day) => day.coffee_count),
    levels: Object.fromEntries([...levels].map((uuid) => [uuid, mean((day) => day.levels[uuid])])),
  };
}

export const presentOf = (values: Values): number[] => values.filter((value) => value != null);

export const sumOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0);

export function meanOf(values: Values): number | null {
  const present = presentOf(values);
  return present.length > 0 ? sumOf(present) / present.length : null;
}

/** The most frequent value; if there are several, the smallest. */
export function levelMode(values: Values): number | null {
  const counts = new Map<number, number>();
  for (const value of presentOf(values)) counts.set(value, (counts.get(value) ?? 0) + 1);
  const [commonest] = [...counts].sort((one, other) => other[1] - one[1] || one[0] - other[0]);
  return commonest?.[0] ?? null;
}

/** From 23:10 the evening before to 06:45 is -50 to 405. */
export function sleepSpanMinutes(sleep: TrendDay['naps'][number], date: string): [number, number] {
  // Treats local times as UTC, which is faster: a year has thousands of these.
  const minutes = (at: string) => {
    const moment = new Date(at);
    return Math.floor((moment.getTime() - Date.parse(date)) / 60_000) - moment.getTimezoneOffset();
  };
  return [minutes(sleep.started_at), minutes(sleep.ended_at)];
}

/** Each episode once, although it is listed on every day that it overlaps. */
export function symptomEpisodesOf(days: readonly TrendDay[], symptom: string): TrendEpisode[] {
  const episodes = new Map<string, TrendEpisode>();
  for (const day of days) {
    for (const episode of day.episodes) {
      if (episode.symptom_uuid === symptom) episodes.set(episode.uuid, episode);
    }
  }
  return [...episodes.values()];
}

/** The episodes that started on one of the days. */
export function startedEpisodesOf(days: readonly TrendDay[], symptom: string): TrendEpisode[] {
  const first = days[0]?.date ?? '';
  const last = days.at(-1)?.date ?? '';
  return symptomEpisodesOf(days, symptom).filter(({ started_at }) => {
    const start = toIsoDate(started_at);
    return start >= first && start <= last;
  });
}

/** An open episode lasts until now. With bounds, only the part between them counts. */
export function episodeMinutes(
  episode: TrendEpisode,
  now: number,
  from = -Infinity,
  to = Infinity,
) {
  const end = episode.ended_at ? Date.parse(episode.ended_at) : now;
  return Math.max(0, Math.min(end, to) - Math.max(Date.parse(episode.started_at), from)) / 60_000;
}

/** A day counts the episodes that started on it in full; a week counts the parts within it. */
export function symptomBucketMinutes(
  { date, days }: TrendBucket,
  symptom: string,
  weekly: boolean,
  now: number,
): number {
  if (!weekly)
    return sumOf(startedEpisodesOf(days, symptom).map((one) => episodeMinutes(one, now)));
  const episodes = symptomEpisodesOf(days, symptom);
  if (episodes.length === 0) return 0;
  const from = dayTimeToDate(date, '00:00').getTime();
  const to = dayTimeToDate(addDays(date, days.length), '00:00').getTime();
  return sumOf(episodes.map((episode) => episodeMinutes(episode, now, from, to)));
}

/** In days: a day counts as taken if all its doses were. */
export function doseAdherence(days: readonly TrendDay[], medicine: string) {
  const adherence = { planned: 0, taken: 0 };
  for (const day of days) {
    const doses = day.medicines.find(({ medicine_uuid }) => medicine_uuid === medicine);
    if (!doses || doses.planned <= 0) continue;
    adherence.planned += 1;
    if (doses.taken === doses.planned) adherence.taken += 1;
  }
  return adherence;
}

/** The mean of the seven days or four weeks up to `index`; null if that bucket itself has no value. */
export function rollingMean(
  history: readonly TrendBucket[],
  index: number,
  figure: BucketFigure,
  weekly: boolean,
): number | null {
  if (history[index]?.[figure] == null) return null;
  const window = history.slice(Math.max(0, index - (weekly ? 3 : 6)), index + 1);
  return meanOf(window.map((bucket) => bucket[figure]));
}
