import { addDays } from '#/ui/dates/dates.ts';
import { dayIn, instantAt } from './days.ts';
import type { Services } from './family.ts';

/** Dates for a sample, in days before it is written; negative numbers are in the future. */
export function sampleDays({ now, zone }: Services) {
  const present = now().toISOString();
  const today = dayIn(present, zone);
  const day = (daysAgo: number) => addDays(today, -daysAgo);
  return {
    today,
    day,
    /** The instant of a time such as "07:30" on that day. */
    at: (daysAgo: number, time: string) => instantAt(day(daysAgo), time, zone),
    /** A sample ends at the current time. */
    isPast: (instant: string) => instant <= present,
  };
}

/** Random numbers that are the same at every start, so that tests and screenshots can rely on them. */
export function seededRandom(seed: string) {
  let state = [...seed].reduce((sum, letter) => (Math.imul(sum, 31) + letter.charCodeAt(0)) | 0, 7);
  /** From 0 to just below 1. */
  const next = () => {
    state = (state + 0x9e3779b9) | 0;
    let mixed = Math.imul(state ^ (state >>> 16), 0x85ebca6b);
    mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35);
    return ((mixed ^ (mixed >>> 16)) >>> 0) / 2 ** 32;
  };
  /** An integer from `least` to `most`, including both. */
  const between = (least: number, most: number) => least + Math.floor(next() * (most - least + 1));
  return {
    next,
    between,
    chance: (share: number) => next() < share,
    pick: <T>(choices: readonly T[]) => choices[between(0, choices.length - 1)] as T,
  };
}

/** For a sample: the services with their clock set to an earlier instant. */
export const asAt = (services: Services, instant: string): Services => ({
  ...services,
  now: () => new Date(instant),
});
