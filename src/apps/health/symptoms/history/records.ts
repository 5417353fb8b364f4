import { addMonths, monthEnd } from '#/ui/dates/calendar.ts';
import { formatDayLabel, isCalendarDay, keptFormat, toIsoDate } from '#/ui/dates/dates.ts';
import type { EpisodePlace, Symptom } from '../../records.ts';
import type { EpisodePhoto, Stroke } from '../drawing/records.ts';

export interface SymptomHistory {
  from: string;
  to: string;
  flares: Flare[];
  places: { key: string; name: string; count: number; flare_days: number }[];
  figures: {
    count: number;
    usual_minutes: number | null;
    longest_minutes: number | null;
    clear_days: number;
    worst: number | null;
  };
  /** Whether lengths are shown in hours instead of days. */
  short_episodes: boolean;
  treatments: { uuid: string; name: string; due: number; done: number }[];
}

export interface Flare {
  uuid: string;
  place: Pick<EpisodePlace, 'key' | 'name'> | null;
  started_at: string;
  ended_at: string | null;
  worst: number | null;
  minutes: number;
  latest_drawing: { strokes: readonly Stroke[] } | null;
  first_photo: EpisodePhoto | null;
}

export type HistoryRange = Symptom['history_range'];

export const historyRanges = [
  { key: '6m', label: '6 months', phrase: 'in 6 months' },
  { key: '1y', label: 'Year', phrase: 'this year' },
  { key: 'all', label: 'All', phrase: 'in all' },
] as const;

/** Undefined for the whole history, whose start the server knows. */
export function historyRangeStart(range: HistoryRange, to: string): string | undefined {
  if (range === 'all') return undefined;
  if (range === '1y') return `${to.slice(0, 4)}-01-01`;
  const month = addMonths(to, -6);
  const sameDay = month.slice(0, 8) + to.slice(8);
  return isCalendarDay(sameDay) ? sameDay : monthEnd(month);
}

export function formatEpisodeLength(minutes: number | null, short: boolean): string {
  if (minutes === null) return '—';
  return `${Math.round((minutes / (short ? 60 : 1440)) * 10) / 10} ${short ? 'h' : 'd'}`;
}

const dayLength = 86_400_000;

/** In milliseconds, from midnight of the first day to the end of the last one, in UTC. */
export function historySpan({ from, to }: Pick<SymptomHistory, 'from' | 'to'>) {
  return { from: Date.parse(from), to: Date.parse(to) + dayLength };
}

/** At most seven starts of months or years, with their positions in percent. */
export function historyTicks(from: number, to: number): { position: number; label: string }[] {
  const isYearly = to - from > 400 * dayLength;
  const year = new Date(from).getUTCFullYear();
  const month = new Date(from).getUTCMonth();
  const ticks = [];
  for (let step = 1; ; step++) {
    const tick = isYearly ? Date.UTC(year + step, 0) : Date.UTC(year, month + step);
    if (!(tick < to)) break;
    ticks.push({
      position: ((tick - from) / (to - from)) * 100,
      label: isYearly
        ? String(year + step)
        : keptFormat(undefined, { month: 'short', timeZone: 'UTC' }).format(tick),
    });
  }
  const every = Math.ceil(ticks.length / 7);
  return ticks.filter((_tick, index) => index % every === 0);
}

/** The position of a flare's bar on the timeline, in percent. */
export function flareBar(
  flare: Pick<Flare, 'started_at' | 'ended_at'>,
  { from, to }: { from: number; to: number },
) {
  const start = Math.max(from, Date.parse(flare.started_at));
  const end = flare.ended_at ? Math.min(to, Date.parse(flare.ended_at)) : to;
  return {
    left: Math.min(99, ((start - from) / (to - from)) * 100),
    width: Math.max(0.7, ((end - start) / (to - from)) * 100),
  };
}

/** The worse, the stronger. A translucent colour, since `opacity` would make every bar a layer. */
export function flareColour({ ended_at, worst }: Flare): string {
  const opacity = ended_at ? 40 + (worst ?? 5) * 6 : 100;
  return `color-mix(in srgb, var(--color-danger) ${opacity}%, transparent)`;
}

export const flareDayLabel = (flare: Flare): string => formatDayLabel(toIsoDate(flare.started_at));

/** One row for each place, and one with an empty key for the flares without a place. */
export function timelineRows({ places, flares }: SymptomHistory, nameWithoutPlace: string) {
  const needsEmptyRow = places.length === 0 || flares.some((flare) => !flare.place);
  const rows = needsEmptyRow ? [...places, { key: '', name: nameWithoutPlace }] : places;
  return rows.map(({ key, name }) => ({
    key,
    name,
    flares: flares.filter((flare) => (flare.place?.key ?? '') === key),
  }));
}
