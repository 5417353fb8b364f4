/*
 * Picks the labelled times for a chart's axis, spaced wider the longer the chart is, and the
 * alignment of each label.
 */
import { hourText } from '../../figures.ts';
import { hour } from './points.ts';

export interface Tick {
  at: number;
  label: string;
}

/** Whole hours of the local clock; `withNow` keeps the end free for "now". */
export function hourTicks(start: number, end: number, withNow: boolean): Tick[] {
  const step = stepFor((end - start) / hour);
  // With steps of two hours, the last 1.2 hours get no whole-hour label.
  const last = withNow ? end - 0.6 * step * hour : end;
  const clock = new Date(start);
  clock.setMinutes(0, 0, 0);
  // A start at 8:20 was rounded down to 8:00, before the chart, so the first tick is 9:00.
  if (clock.getTime() < start) clock.setHours(clock.getHours() + 1);
  const ticks: Tick[] = [];
  for (; clock.getTime() <= last; clock.setHours(clock.getHours() + step)) {
    ticks.push({ at: clock.getTime(), label: `${hourText(clock.getHours())}:00` });
  }
  return withNow ? [...ticks, { at: end, label: 'now' }] : ticks;
}

export function tickAnchor({ at, label }: Tick, start: number, end: number) {
  if (label === 'now') return at >= end ? 'end' : 'middle';
  return at === start ? 'start' : 'middle';
}

function stepFor(hours: number): number {
  if (hours <= 5) return 1;
  if (hours <= 10) return 2;
  return hours <= 14 ? 3 : 4;
}
