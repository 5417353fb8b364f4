/*
 * Turns sleep records into the plain numbers and stretches that the sleep displays draw. Times
 * near midnight are counted from the start of a day and may be negative, so evenings and early
 * mornings can be compared.
 */
import { daysBetween } from '#/ui/dates/calendar.ts';
import { minuteOfDay } from '#/ui/dates/clock.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import { median } from '../../figures.ts';
import type { HealthDay, SleepEvent, SleepNight } from '../../records.ts';

export const sleepStageColors = {
  deep: colorTokens.category0,
  rem: colorTokens.category6,
  light: colorTokens.category2,
  awake: `color-mix(in srgb, ${colorTokens.bgMuted} 80%, ${colorTokens.fgMuted})`,
};

export interface Stretch {
  started_at: string;
  ended_at: string;
}

/** In minutes; `start` is negative before midnight. */
export interface UsualNight {
  asleep: number;
  start: number;
  end: number;
  /** The number of nights in the last seven days. */
  recorded: number;
}

/** Null if there are fewer than three nights. */
export function usualNight(days: readonly HealthDay[], zone?: string): UsualNight | null {
  // Days without a night drop out here instead of counting as zero.
  const nights = days.flatMap((day) => day.totals.sleep ?? []);
  if (nights.length < 3) return null;
  const usual = (minutesOf: (night: SleepNight) => number) =>
    Math.round(median(nights.map(minutesOf)) ?? 0);
  // The start is shifted into -720 to 719 before taking the median: 23:30 is 1410, and (1410 +
  // 720) % 1440 - 720 = -30, close to 00:10 at 10. Unshifted, those two would be 1400 minutes
  // apart.
  return {
    asleep: usual((night) => night.asleep_minutes),
    start: usual((night) => ((minuteOfDay(night.started_at, zone) + 720) % 1440) - 720),
    end: usual((night) => minuteOfDay(night.ended_at, zone)),
    recorded: days.slice(-7).filter((day) => day.totals.sleep).length,
  };
}

export const isShortNight = (night: SleepNight, usual: UsualNight): boolean =>
  night.asleep_minutes <= usual.asleep - 90;

/** Negative on the previous evening. */
export const hoursFromDayStart = (instant: string, day: string, zone?: string): number =>
  daysBetween(day, toIsoDate(instant, zone)) * 24 + minuteOfDay(instant, zone) / 60;

/** Sorted by start. */
export const stretchesOf = (events: readonly SleepEvent[]): Stretch[] =>
  events
    .map(({ started_at, ended_at }) => ({ started_at, ended_at: ended_at ?? started_at }))
    .sort((one, other) => Date.parse(one.started_at) - Date.parse(other.started_at));

/**
 * Needs stretches sorted by start, as `stretchesOf` returns them, since each is compared only with
 * its successor. Touching or overlapping neighbours give no gap, nor does the last stretch.
 */
export const gapsBetween = (stretches: readonly Stretch[]): Stretch[] =>
  stretches.flatMap(({ ended_at }, index) => {
    const next = stretches[index + 1]?.started_at;
    return next && Date.parse(ended_at) < Date.parse(next)
      ? { started_at: ended_at, ended_at: next }
      : [];
  });
