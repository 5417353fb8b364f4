/*
 * Schemas for the bodies of feelings requests, with shared parts for ids, values and definitions.
 * They check form and range only. Whether an id exists, or whether points are in order, has to be
 * checked where the body is used.
 */
import * as z from 'zod/mini';
import * as field from '../../schemas.ts';

const uuid = field.name(80);
/**
 * Both ends are allowed, and so are fractions.
 */
const value = z.number().check(z.gte(0), z.lte(100));
const note = z.nullable(field.text(2000));
const icon = field.name(200);

const definition = {
  name: field.name(120),
  icon,
  colour: z.nullable(z.int().check(z.gte(0), z.lte(7))),
  order: z.int().check(z.gte(0), z.lte(2_147_483_647)),
  archived: z.boolean(),
};

export const feeling = z.object({ ...definition, pleasant: z.boolean() });

export const level = z.object({
  ...definition,
  low_word: field.name(40),
  high_word: field.name(40),
  rhythm: z.enum(['through_day', 'once_a_day']),
  high_is_good: z.boolean(),
  reminder_time: z.nullable(field.clockTime),
});

export const tag = z.object({ label: field.name(120), icon, archived: z.boolean() });

/**
 * `note` may be null but not absent, while `at` can be left out.
 */
export const moment = z.object({
  feeling_uuid: uuid,
  at: z.optional(field.instant),
  tag_uuids: z.array(uuid).check(z.maxLength(500)),
  note,
  level_values: z.array(z.object({ level_uuid: uuid, value })).check(z.maxLength(500)),
});

export const reading = z.object({ level_uuid: uuid, value, at: z.optional(field.instant) });

export const overall = z.object({ value, note });

const point = { at: field.instant, value };

/**
 * Two points are the least that give a line a length, by which `meanOfLines` divides.
 */
export const stretch = z.object({
  date: field.day,
  level_uuid: uuid,
  points: z.array(z.object(point)).check(z.minLength(2), z.maxLength(2000)),
  arrived: field.name(40),
});

export const drawing = z.object({
  date: field.day,
  level_uuid: uuid,
  input: z.enum(['touch', 'pen', 'mouse']),
  samples: z.array(z.object({ ...point, ms: field.quantity })),
});

const setting = { enabled: z.boolean(), time: field.clockTime };

/**
 * A request changes one kind of setting: the first schema that fits decides, so a body with valid
 * `levels` and `draw_day` yields just `levels`.
 */
export const reminderChange = z.union([
  z.object({ levels: z.array(z.object({ ...setting, level_uuid: uuid })) }),
  z.object({ draw_day: z.object(setting) }),
  z.object({ day_overall: z.object(setting) }),
  z.object({ yesterday_if_open: z.boolean() }),
]);
