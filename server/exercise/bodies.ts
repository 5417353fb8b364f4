/*
 * Defines what the exercise routes accept in queries and bodies, built from a few shared pieces.
 * Through `orNull`, whole bodies turn absent fields into null, while the change schemas keep
 * absent fields absent. Values are checked one by one: whether an id exists, or whether two fields
 * fit together, is not checked here.
 */
import * as z from 'zod/mini';
import { categories, longestName, measurements, reminderKinds } from '#/apps/exercise/records.ts';
import * as field from '../schemas.ts';

/**
 * Accepts a missing field as well as null and gives null for both, so the result has the key
 * either way.
 */
const orNull = <T>(schema: z.ZodMiniType<T>) => z._default(z.nullable(schema), null);
const between = (least: number, most: number) => z.int().check(z.gte(least), z.lte(most));

const id = z.string();
const name = field.name(longestName);
const notes = orNull(field.text());
const count = between(0, 1e9);
const effort = orNull(z.number().check(z.gte(1), z.lte(10)));
/**
 * Both limits are excluded: 0 and 1000 are refused, 999.9 passes.
 */
const weight = z
  .number()
  .check(z.gt(0, 'A weight must be above 0'), z.lt(1000, 'A weight must be below 1000 kg'));

export const exerciseQuery = z.object({
  q: z._default(z.string(), ''),
  category: z.optional(z.enum(categories)),
  include_archived: z.optional(z.string()),
});
export const dayQuery = z.object({ date: field.day });
export const weekQuery = z.object({ week_start: field.day });
export const fromQuery = z.object({ from: z.optional(field.instant) });

export const exercise = z.object({
  name,
  category: z.enum(categories),
  measurement: z.enum(measurements),
  muscle_groups: z.array(name).check(z.maxLength(50)),
  notes,
});

const target = z.object({
  exercise_id: id,
  target_sets: between(1, 100),
  target_reps: orNull(count),
  target_weight_kg: orNull(field.quantity),
  target_duration_seconds: orNull(count),
  target_distance_m: orNull(field.quantity),
  rest_seconds: orNull(field.quantity),
  notes,
});
export const routine = z.object({
  name,
  description: notes,
  exercises: z.array(target).check(z.maxLength(200)),
});

export const fromRoutine = z.object({ routine_id: id });
export const finish = z.object({ notes, perceived_effort: effort });
/**
 * Has the fields of `finish` too; a body without `ended_at` yields null for it, not a missing key.
 */
export const details = z.extend(finish, {
  title: orNull(field.text(longestName)),
  started_at: field.instant,
  ended_at: orNull(field.instant),
});
export const routineName = z.object({ name });
export const newEntry = z.object({ exercise_id: id });
export const place = z.object({ position: count });
/**
 * With `exactOptional`, a missing key stays missing, so a change of `completed` says nothing about
 * the weight. Null is a value of its own here, and an explicit undefined is refused.
 */
export const setChanges = z.object({
  reps: z.exactOptional(z.nullable(count)),
  weight_kg: z.exactOptional(z.nullable(field.quantity)),
  duration_seconds: z.exactOptional(z.nullable(count)),
  distance_m: z.exactOptional(z.nullable(field.quantity)),
  completed: z.exactOptional(z.boolean()),
  is_warmup: z.exactOptional(z.boolean()),
});

const session = z.object({
  weekday: between(0, 6),
  routine_id: id,
  time_of_day: orNull(field.clockTime),
  label: orNull(field.text(longestName)),
});
/**
 * Nothing here stops two sessions with the same weekday and routine.
 */
export const plan = z.object({ sessions: z.array(session).check(z.maxLength(200)) });

const reminderFields = {
  kind: z.enum(reminderKinds),
  label: name,
  time_of_day: field.clockTime,
  weekdays: between(1, 127),
  timezone: field.zone,
  enabled: z.boolean(),
};
export const reminder = z.object(reminderFields);
/**
 * Each key may be left out, but where it is present it meets the same check as in `reminder`.
 */
export const reminderChanges = z.object({
  kind: z.exactOptional(reminderFields.kind),
  label: z.exactOptional(reminderFields.label),
  time_of_day: z.exactOptional(reminderFields.time_of_day),
  weekdays: z.exactOptional(reminderFields.weekdays),
  timezone: z.exactOptional(reminderFields.timezone),
  enabled: z.exactOptional(reminderFields.enabled),
});

export const measurement = z.object({
  weight_kg: weight,
  measured_at: field.instant,
  notes,
  body_fat_pct: orNull(z.number().check(z.gte(0), z.lte(100))),
  waist_cm: orNull(field.quantity),
  chest_cm: orNull(field.quantity),
  hips_cm: orNull(field.quantity),
});

/**
 * `Body.setGoal` compares the two weights and the two dates; here each is checked alone.
 */
export const goal = z.object({
  start_weight_kg: weight,
  target_weight_kg: weight,
  start_date: field.day,
  target_date: field.day,
  tz: z.optional(field.zone),
});
