import { toIsoDate } from '#/ui/dates/dates.ts';
import { hourTicks, type Tick } from '../drawing/hourTicks.ts';
import type { Place } from '../drawing/monotonePath.ts';
import { hour } from '../drawing/points.ts';
import { arrivals, type FeelingDay } from '../records.ts';

/** In the chart's units; 100 is at `top` and 0 at `bottom`. */
export const pictureLayout = { height: 228, left: 28, rightMargin: 24, top: 35, bottom: 180 };

export type PictureGeometry = ReturnType<typeof pictureGeometry>;

export function pictureGeometry(day: FeelingDay, now: number, width: number) {
  const { left, rightMargin, top, bottom } = pictureLayout;
  const right = width - rightMargin;
  const today = day.date === toIsoDate(now);
  const instants = [
    ...day.moments.map(({ at }) => at),
    ...day.levels.flatMap(({ dots, lines }) => [
      ...dots.map((dot) => dot.started_at),
      ...lines.flatMap(({ points }) => points.map(({ at }) => at)),
    ]),
  ].map(Date.parse);
  const start = Math.min(Date.parse(day.window.start), ...(today ? [] : instants));
  const end = Math.max(
    today ? Math.max(start + 3 * hour, now) : Date.parse(day.window.end),
    ...instants,
  );
  return {
    today,
    start,
    end,
    right,
    x: (at: number) => left + ((at - start) / (end - start)) * (right - left),
    y: (value: number) => bottom - (value / 100) * (bottom - top),
  };
}

/** The hours; "now" replaces those that are too close to it. */
export function pictureTicks(
  start: number,
  end: number,
  now: number | null,
  width: number,
): Tick[] {
  const ticks = hourTicks(start, end, false);
  if (now === null) return ticks;
  const plot = width - pictureLayout.rightMargin - pictureLayout.left;
  const room = now >= end ? 44 : 34;
  const isClear = ({ at }: Tick) => (Math.abs(at - now) / (end - start)) * plot >= room;
  return [...ticks.filter(isClear), { at: now, label: 'now' }];
}

/** Moves labels down that would overlap. */
export function spreadLabels<Label extends Place>(labels: readonly Label[], gap = 13): Label[] {
  const placed: Label[] = [];
  for (const label of labels.toSorted((one, other) => one.y - other.y)) {
    let { y } = label;
    for (const other of placed) {
      if (Math.abs(other.x - label.x) < 110 && Math.abs(other.y - y) < gap) y = other.y + gap;
    }
    placed.push({ ...label, y });
  }
  return placed;
}

/** Shortens a name to this width, at about seven units per letter. */
export function nameWithin(room: number, name: string): string {
  const letters = Math.floor(room / 7);
  return name.length > letters ? `${name.slice(0, letters - 1).trimEnd()}…` : name;
}

/** "2 told · 1 later" */
export const countsText = (counts: FeelingDay['counts']): string =>
  arrivals.flatMap((key) => (counts[key] ? [`${counts[key]} ${key}`] : [])).join(' · ');
