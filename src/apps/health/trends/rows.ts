/*
 * Decides which rows the trends have and which figure and change belong to each. `trendRows`
 * derives the rows from the answer and the days; `trendFigure` then reduces a list of days to one
 * figure by the row's kind, and `trendChange` subtracts two such figures. A row's id links these
 * steps: for symptoms, levels and medicines it is the uuid by which their records are found. Null
 * means that there is no figure, which is not the same as zero.
 */
import { minutesToClock } from '#/ui/dates/clock.ts';
import { plural } from '#/ui/kit/plural.ts';
import { symptomPath } from '../symptoms/paths.ts';
import {
  doseAdherence,
  episodeMinutes,
  levelMode,
  meanOf,
  startedEpisodesOf,
  summariseBucket,
  sumOf,
  symptomEpisodesOf,
} from './buckets.ts';
import type { HealthTrends, TrendDay } from './records.ts';

export interface TrendRow {
  id: string;
  kind:
    | 'symptom'
    | 'sleep'
    | 'heart'
    | 'steps'
    | 'water'
    | 'coffee'
    | 'level'
    | 'medicine'
    | 'needed';
  name: string;
  detail?: string;
  href: string;
  /** Only for a level. */
  colour?: number | null;
}

export interface TrendFigure {
  number: number | null;
  /** A word, or "duration" for minutes. */
  unit: string;
  detail?: string | undefined;
}

export function trendRows(answer: HealthTrends, days: readonly TrendDay[]): TrendRow[] {
  const { trackers } = answer.settings;
  // Gives a list of one or none, so that the result can be spread into the rows.
  const rowIf = (isShown: boolean, kind: TrendRow['kind'], name: string, href: string) =>
    isShown ? [{ id: kind, kind, name, href }] : [];
  // A day with only a minimum is enough for a heart row. Here and for steps the test is against
  // null, so a recorded 0 counts.
  const hasHeart = days.some((day) => (day.heart_rate_avg ?? day.heart_rate_min) != null);
  const hasSteps = days.some((day) => day.steps != null);
  const hasAsNeeded = days.some((day) => day.as_needed.length > 0);

  // An archived symptom stays only while one of its episodes in these days is still open. `filter`
  // makes a new array, so `sort` leaves the order within the answer untouched.
  const symptoms = answer.symptoms
    .filter(
      ({ uuid, archived }) =>
        !archived || symptomEpisodesOf(days, uuid).some((one) => !one.ended_at),
    )
    .sort((one, other) => one.order - other.order)
    .map(
      ({ uuid, name }): TrendRow => ({
        id: uuid,
        kind: 'symptom',
        name,
        href: symptomPath({ uuid }),
      }),
    );
  // An archived level stays if one of the days has a value for it, even 0.
  const levels = answer.levels
    .filter(({ uuid, archived }) => !archived || days.some((day) => day.levels[uuid] != null))
    .map(
      ({ uuid, name, colour }): TrendRow => ({
        id: uuid,
        kind: 'level',
        name,
        colour,
        href: '/health/feelings',
      }),
    );
  const medicines = answer.medicines
    .filter(({ uuid }) =>
      days.some((day) => day.medicines.some((one) => one.medicine_uuid === uuid)),
    )
    .map(
      ({ uuid, name }): TrendRow => ({ ...ofMedicines, id: uuid, kind: 'medicine', detail: name }),
    );

  return [
    ...symptoms,
    ...rowIf(trackers.sleep, 'sleep', 'Sleep', '/sleep'),
    ...rowIf(hasHeart, 'heart', 'Heart rate', '/health/heart'),
    ...rowIf(hasSteps, 'steps', 'Steps', '/exercise/steps'),
    ...rowIf(trackers.water, 'water', 'Water', '/water/history'),
    ...rowIf(trackers.coffee, 'coffee', 'Coffee', '/water/coffee'),
    ...levels,
    ...medicines,
    ...(hasAsNeeded ? [asNeededRow] : []),
  ];
}

const ofMedicines = { name: 'Medicines', href: '/medicine' };
const asNeededRow: TrendRow = { ...ofMedicines, id: 'needed', kind: 'needed', detail: 'as needed' };

/** A row's figure for some days: those of the period or, with `single`, of the selected bucket. */
export function trendFigure(
  { id, kind }: TrendRow,
  days: readonly TrendDay[],
  now: number,
  single = false,
): TrendFigure {
  // Without days there is null, so `trendChange` reports no change against an empty earlier
  // period.
  if (days.length === 0) return { number: null, unit: '' };
  const isOneDay = single && days.length === 1;
  switch (kind) {
    case 'symptom': {
      // A selected bucket adds up its overlapping episodes in full, even the parts outside it: one
      // from 23:00 the evening before to 01:00 gives 120.
      if (single) {
        const minutes = symptomEpisodesOf(days, id).map((episode) => episodeMinutes(episode, now));
        return { number: minutes.length > 0 ? sumOf(minutes) : null, unit: 'duration' };
      }
      // An episode counts only where it started, so one that runs across the border between two
      // periods isn't counted in both.
      const number = startedEpisodesOf(days, id).length;
      return { number, unit: number === 1 ? 'episode' : 'episodes' };
    }
    case 'sleep': {
      const { asleep, sleepStart, sleepEnd } = summariseBucket(days);
      return {
        number: asleep,
        unit: 'duration',
        detail: fromTo(sleepStart, sleepEnd, minutesToClock),
      };
    }
    case 'heart': {
      // The range is for a selected bucket only; for a week, it goes from the mean of the lows to
      // the mean of the highs.
      const range = single ? summariseBucket(days) : undefined;
      const detail = range && fromTo(range.low, range.high, Math.round);
      return { number: meanOf(days.map((day) => day.heart_rate_avg)), unit: 'bpm', detail };
    }
    case 'steps':
      return { number: meanOf(days.map((day) => day.steps)), unit: isOneDay ? '' : 'a day' };
    case 'water': {
      const millilitres = meanOf(days.map((day) => day.water_ml));
      // `&&` passes null on, where a plain division would turn it into 0. 1500 becomes 1.5.
      return { number: millilitres && millilitres / 1000, unit: isOneDay ? 'L' : 'L a day' };
    }
    case 'coffee':
      return {
        number: meanOf(days.map((day) => day.coffee_count)),
        unit: isOneDay ? 'cups' : 'a day',
      };
    case 'level':
      // The commonest value instead of a mean, so the figure is one that was recorded: 40, 40 and
      // 70 give 40.
      return { number: levelMode(days.map((day) => day.levels[id])), unit: 'of 100' };
    case 'medicine': {
      const { planned, taken } = doseAdherence(days, id);
      // For one day `taken` is 0 or 1, and a partly taken day counts as 0: one of two doses is
      // "Missed".
      const detail = isOneDay && planned > 0 ? (taken > 0 ? 'Taken' : 'Missed') : undefined;
      return { number: planned > 0 ? taken : null, unit: `of ${plural(planned, 'day')}`, detail };
    }
    case 'needed': {
      const number = days.filter((day) => day.as_needed.length > 0).length;
      const names = [...new Set(days.flatMap((day) => day.as_needed))].join(', ');
      // No days gives null instead of 0, so no change is shown if either period is without any.
      return {
        number: number || null,
        unit: number === 1 ? 'day' : 'days',
        detail: single ? names : undefined,
      };
    }
  }
}

const fromTo = (
  from: number | null,
  to: number | null,
  write: (value: number) => string | number,
) => (from === null || to === null ? undefined : `${write(from)} to ${write(to)}`);

/** Compared with the days before; null if either has no figure, or if the change would be shown as 0. */
export function trendChange(
  row: TrendRow,
  days: readonly TrendDay[],
  previous: readonly TrendDay[],
  now: number,
): number | null {
  // Called without `single`, so a symptom's change is in episodes, not minutes.
  const { number } = trendFigure(row, days, now);
  const before = trendFigure(row, previous, now).number;
  // A symptom without earlier episodes has a figure of 0, not null, and needs its own check.
  if (number === null || before === null || (row.kind === 'symptom' && before === 0)) return null;
  // 1.55 less 1.5 must count, despite rounding errors.
  const change = Number((number - before).toFixed(9));
  // Half of the last digit shown: from 1.5 to 1.52 litres is below 0.05 and gives null, while 1.45
  // gives -0.05.
  return Math.abs(change) >= (hasDecimal(row) ? 0.05 : 0.5) ? change : null;
}

/**
 * Must match how the figures are written, as the threshold in `trendChange` depends on it.
 */
export const hasDecimal = ({ kind }: TrendRow): boolean => kind === 'water' || kind === 'coffee';
