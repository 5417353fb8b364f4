/*
 * Turns uploaded five-minute values into figures for one calendar day in the user's time zone.
 * Uploads are cut by the phone's midnight, so recorded() first gathers the values that fall within
 * the requested day, and the other methods work from its result. figures() sums up the day, and
 * ofDay() adds the hours, the raised periods and a comparison with the four weeks before.
 */
import { median } from '#/apps/health/figures.ts';
import type { DayMeasures, HeartHour, RaisedStretch } from '#/apps/health/records.ts';
import { minuteOfDay } from '#/ui/dates/clock.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { boundsOfDay } from '../../days.ts';
import type { Health } from '../area.ts';
import type { UploadedDay } from './bodies.ts';
import { slotLength } from './madeUpReadings.ts';
import { uploadedDays } from './uploads.ts';

/** The measurements of the five minutes from `at`. */
interface Slot {
  at: number;
  /** In the requested time zone. */
  hour: number;
  /**
   * Beats per minute or a number of steps, depending on the list it came from.
   */
  value: number;
}

const hourLength = 3_600_000;

/** The uploads, split into days of the requested time zone. Created per request. */
export class Measures {
  private readonly health: Health;
  /**
   * Neighbouring days share 27 of the 28 earlier days they are compared with, so each date's hours
   * are worked out once and kept.
   */
  private readonly hoursByDate = new Map<string, HeartHour[]>();

  constructor(health: Health) {
    this.health = health;
  }

  /** The figures of a whole day; null if the watch has no data for it. */
  figures(date: string) {
    const { heart, steps, untimed, exercise_sessions } = this.recorded(date);
    // An untimed count of 0 is still data and gives 0 steps, whereas no step data at all gives
    // null.
    const hasSteps = steps.length > 0 || untimed !== undefined;
    if (heart.length === 0 && !hasSteps && exercise_sessions.length === 0) return null;
    const rates = heart.length > 0 ? rangeOf(heart) : undefined;
    return {
      heart_rate_min: rates?.min ?? null,
      heart_rate_avg: rates?.avg ?? null,
      heart_rate_max: rates?.max ?? null,
      steps: hasSteps ? sumOf(steps) + (untimed ?? 0) : null,
      exercise_sessions,
    };
  }

  ofDay(date: string): DayMeasures | null {
    const figures = this.figures(date);
    if (!figures) return null;
    const { heart, steps } = this.recorded(date);
    const raised = raisedRuns(heart);
    // A raised period from 13:55 to 14:10 marks both hour 13 and hour 14.
    const raisedHours = new Set(raised.flat().map(({ hour }) => hour));
    // Starts with the day before, so that a day is not compared with itself.
    const fourWeeks = Array.from({ length: 28 }, (_, index) => addDays(date, -1 - index));
    const before = fourWeeks.flatMap((earlier) => this.heartHours(earlier));
    const latest = heart.at(-1);
    return {
      ...figures,
      heart_rate_hours: this.heartHours(date).map((own) => ({
        ...own,
        usual_range: usualRange(before.filter(({ hour }) => hour === own.hour)),
        raised: raisedHours.has(own.hour),
      })),
      heart_rate_latest: latest ? { at: instantOf(latest.at), bpm: latest.value } : null,
      raised: raised.map(stretchOf),
      steps_hours: byHour(steps).map(([hour, slots]) => ({ hour, steps: sumOf(slots) })),
    };
  }

  /**
   * The hours of one day without the comparison: `raised` is false here until ofDay() sets it for
   * the day requested.
   */
  private heartHours(date: string): HeartHour[] {
    const hours =
      this.hoursByDate.get(date) ??
      byHour(this.recorded(date).heart).map(([hour, slots]) => ({
        hour,
        ...rangeOf(slots),
        raised: false,
      }));
    this.hoursByDate.set(date, hours);
    return hours;
  }

  private recorded(date: string) {
    const { zone } = this.health;
    const stored = uploadedDays(this.health);
    const bounds = boundsOfDay(date, zone);
    const start = Date.parse(bounds.start);
    const end = Date.parse(bounds.end);
    // The phone may have been in another time zone, where the day started earlier or later.
    const uploads = [-1, 0, 1].flatMap((offset) => stored.get(addDays(date, offset)) ?? []);
    // True on days of 23 or 25 hours, when the time since midnight no longer gives the hour on the
    // clock. On other days plain division will do: 14 hours 35 minutes after midnight gives 14.
    const clocksChange = end - start !== 24 * hourLength;
    const hourOf = (at: number) =>
      Math.floor(clocksChange ? minuteOfDay(at, zone) / 60 : (at - start) / hourLength);
    const slotsOf = (kind: keyof Pick<UploadedDay, 'heart_rate' | 'steps'>) => {
      // By time: after a journey, the days uploaded in two time zones overlap.
      const slots = new Map<number, Slot>();
      for (const upload of uploads) {
        const first = Date.parse(upload.started_at);
        upload[kind]?.forEach((value, index) => {
          // Index 100 is 500 minutes, or 8 hours 20 minutes, after the upload's start.
          const at = first + index * slotLength;
          // The end is excluded, so a value at midnight counts for the new day and not for both.
          // Of two values for the same instant, the one from the later upload date stays.
          if (value !== null && at >= start && at < end)
            slots.set(at, { at, hour: hourOf(at), value });
        });
      }
      return [...slots.values()];
    };
    // A session belongs to the day on which it started, even if it runs past midnight.
    const sessions = uploads
      .flatMap((upload) => upload.exercise_sessions ?? [])
      .filter(({ started_at }) => started_at >= bounds.start && started_at < bounds.end);
    // Untimed steps cannot be split by time, so they come from the upload with the same date. A
    // session found in two uploads is kept once, by its external id.
    return {
      heart: slotsOf('heart_rate'),
      steps: slotsOf('steps'),
      untimed: stored.get(date)?.untimed_steps,
      exercise_sessions: [...new Map(sessions.map((one) => [one.external_id, one])).values()],
    };
  }
}

const instantOf = (time: number) => new Date(time).toISOString();
const sumOf = (slots: Slot[]) => slots.reduce((sum, { value }) => sum + value, 0);

/**
 * Needs at least one slot: an empty list would give infinite limits and NaN as the average.
 */
function rangeOf(slots: Slot[]) {
  const values = slots.map(({ value }) => value);
  const avg = Math.round(sumOf(slots) / slots.length);
  return { min: Math.min(...values), avg, max: Math.max(...values) };
}

/** On a 25-hour day, the repeated hour counts as one. */
function byHour(slots: Slot[]): [hour: number, slots: Slot[]][] {
  const hours = new Map<number, Slot[]>();
  // An hour without values gets no entry, so it is missing from the result and not zero.
  for (const slot of slots) hours.set(slot.hour, [...(hours.get(slot.hour) ?? []), slot]);
  return [...hours];
}

/** From the same hour of earlier days, if there are at least three. */
function usualRange(hours: HeartHour[]): HeartHour['usual_range'] {
  // Takes the median of the hourly minimums and that of the maximums. Minimums of 52, 55 and 60
  // with maximums of 70, 78 and 90 give 55 to 78.
  const [low, high] = (['min', 'max'] as const).map((end) =>
    median(
      hours.map((hour) => hour[end]),
      3,
    ),
  );
  // Uploaded rates are at least 1, so a falsy value here means too few days and not a rate of 0.
  return low && high ? { low: Math.round(low), high: Math.round(high) } : null;
}

/** Periods of at least ten minutes with a heart rate at least 20 above the day's median. */
function raisedRuns(heart: Slot[]): Slot[][] {
  // With a median of 62, values from 82 up count as raised.
  const least = (median(heart.map(({ value }) => value)) ?? 0) + 20;
  const runs: Slot[][] = [];
  for (const slot of heart.filter(({ value }) => value >= least)) {
    const run = runs.at(-1);
    // A run goes on only if the slot follows directly; a lower or missing value in between starts
    // a new one.
    if (run && run.at(-1)?.at === slot.at - slotLength) run.push(slot);
    else runs.push([slot]);
  }
  // Two slots make ten minutes, so a single raised value is dropped.
  return runs.filter((run) => run.length * slotLength >= 10 * 60_000);
}

/**
 * Slots in a run have no gaps, so their count gives the end: two slots from 14:00 end at 14:10, as
 * the last one covers five minutes itself.
 */
function stretchOf(run: Slot[]): RaisedStretch {
  const start = Math.min(...run.map(({ at }) => at));
  return {
    started_at: instantOf(start),
    ended_at: instantOf(start + run.length * slotLength),
    peak: rangeOf(run).max,
  };
}
