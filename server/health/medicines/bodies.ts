/*
 * Checks the bodies of medicine requests and gives them their types. The schemas bound fields one
 * by one, and `withSoundSchedule` then looks at those that depend on one another. The schema has
 * to come first, because the second step compares days and clock times as strings and relies on
 * their form.
 */
import * as z from 'zod/mini';
import type { MedicineFields, MedicineTime } from '#/apps/health/medicines/records.ts';
import { Refusal } from '../../family.ts';
import * as field from '../../schemas.ts';

const whole = (least: number, most: number) => z.int().check(z.gte(least), z.lte(most));
/**
 * Quarters are exact in floating point, so sums of them don't drift: 1.5 passes, 0.3 doesn't.
 */
const quarters = (least: number, most: number) =>
  z.number().check(z.gte(least), z.lte(most), z.multipleOf(0.25, 'Amounts go in quarters'));
/**
 * Zero is allowed here, as a stock can be empty, while a dose starts at 0.25.
 */
const count = quarters(0, 100_000);
const doseAmount = quarters(0.25, 100);

/**
 * The range of `every` is left to `isSound`, which answers with 'invalid_schedule'.
 */
export const medicine = z.object({
  name: field.name(120),
  strength: z.nullable(field.name(60)),
  form: z.enum(['tablet', 'capsule', 'softgel', 'drops', 'other']),
  color: whole(0, 255),
  kind: z.enum(['scheduled', 'as_needed']),
  days: z.discriminatedUnion('mode', [
    z.object({ mode: z.literal('daily') }),
    z.object({ mode: z.literal('weekdays'), weekdays: z.array(whole(0, 6)).check(z.maxLength(7)) }),
    z.object({ mode: z.literal('interval'), every: z.int() }),
  ]),
  starts_on: field.day,
  ends_on: z.nullable(field.day),
  paused: z.boolean(),
  times: z.array(
    z.object({
      time: field.clockTime,
      amount: doseAmount,
      until: z.nullable(field.clockTime),
      critical_at: z.nullable(field.clockTime),
    }),
  ),
  reminders: z.object({ snooze: z.boolean(), last_call: z.boolean() }),
  pack_size: z.nullable(count),
  low_days: whole(1, 60),
  low_count: z.nullable(count),
  weekly_limit: z.nullable(quarters(0.25, 100_000)),
});

export const newMedicine = z.extend(medicine, { stock: z.optional(count) });

/** Sorts the times, and rejects times and days that don't form a valid schedule. */
export function withSoundSchedule(fields: MedicineFields): MedicineFields {
  if (!isSound(fields)) throw new Refusal(422, 'invalid_schedule');
  // `plannedBefore` takes the last fitting time of a day as the latest, so the stored order
  // matters.
  const times = fields.times.toSorted((one, other) => one.time.localeCompare(other.time));
  return { ...fields, times };
}

function isSound({ kind, days, times, starts_on, ends_on }: MedicineFields): boolean {
  if (kind === 'as_needed') return times.length === 0 && ends_on === null;
  if (days.mode === 'weekdays' && days.weekdays.length === 0) return false;
  // The 60 has to match `longestInterval` in schedule.ts, the number of days that `plannedBefore`
  // looks back.
  if (days.mode === 'interval' && (days.every < 2 || days.every > 60)) return false;
  // A course may end on the day it starts.
  if (ends_on !== null && ends_on < starts_on) return false;
  const distinct = new Set(times.map(({ time }) => time)).size;
  return distinct >= 1 && distinct <= 12 && distinct === times.length && times.every(isInOrder);
}

/**
 * For 21:00 with `until` 23:00, a `critical_at` of 22:30 passes and 23:30 fails. Without `until`,
 * it need only be later than the time.
 */
const isInOrder = ({ time, until, critical_at }: MedicineTime) =>
  (!until || until > time) &&
  (!critical_at || (critical_at > time && critical_at <= (until ?? critical_at)));

/**
 * A null amount is for corrections: it ends the counting of the stock.
 */
export const stockChange = z.object({
  kind: z.enum(['pack', 'correction']),
  amount: z.nullable(count),
});

export const dose = z.object({
  medicine_uuid: field.name(100),
  day: field.day,
  time: z.nullish(field.clockTime),
  status: z.enum(['taken', 'skipped']),
  taken_at: z.optional(field.instant),
  amount: z.optional(doseAmount),
});

export type DoseBody = z.infer<typeof dose>;

export const settings = z.object({
  snooze_steps: z.array(whole(1, 240)).check(z.minLength(1), z.maxLength(6)),
  alarm_sentence: field.text(140),
  low_stock_time: field.clockTime,
  show_names: z.boolean(),
});
