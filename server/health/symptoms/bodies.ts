/*
 * Defines the shapes and limits of the request bodies and queries for symptoms, episodes,
 * remedies, schedules and drawings. Small building blocks at the top are shared by the larger
 * schemas, so changing one of them moves the limit in several requests. The schemas check a
 * request by itself; whether an id exists or a place belongs to a symptom has to be checked by the
 * code that reads the body.
 */
import * as z from 'zod/mini';
import { mostStrokePoints, mostStrokes } from '#/apps/health/symptoms/drawing/records.ts';
import { bodyParts } from '#/apps/health/symptoms/places/bodyPlaces.ts';
import * as field from '../../schemas.ts';

const id = field.name(80);
const label = field.name(40);
const icon = field.name(200);
const level = z.enum(['silent', 'gentle', 'ring']);
/**
 * Both limits are included.
 */
const whole = (least: number, most: number) => z.int().check(z.gte(least), z.lte(most));
/**
 * Compares the number of different keys with the number of items: weekdays 1, 3, 1 give two keys
 * for three items and are rejected. Objects need a `keyOf`, because two equal objects would
 * otherwise count as different.
 */
const distinct = <Item>(keyOf: (item: Item) => unknown = (item) => item) =>
  z.refine<Item[]>((items) => new Set(items.map(keyOf)).size === items.length, 'One stands twice');

export const rangeChoice = z.object({ history_range: z.enum(['6m', '1y', 'all']) });

/**
 * Labels are unique within their group; two groups may have the same label.
 */
const tagGroup = z.object({
  uuid: id,
  name: field.name(80),
  icon,
  tags: z.array(z.object({ label, icon: field.icon })).check(
    z.maxLength(200),
    distinct<{ label: string }>((tag) => tag.label),
  ),
});

export const symptom = z.extend(rangeChoice, {
  name: field.name(120),
  order: z.int(),
  archived: z.boolean(),
  icon,
  groups: z.array(tagGroup).check(distinct<{ uuid: string }>((group) => group.uuid)),
  reminders: z.object({
    daily: z.boolean(),
    daily_time: field.clockTime,
    evening: z.boolean(),
    two_hour: z.boolean(),
  }),
  flare_reminders: z.nullable(
    z.object({
      enabled: z.boolean(),
      level,
      vibrate: z.boolean(),
      quiet_from: field.clockTime,
      quiet_to: field.clockTime,
      ask_again: z.boolean(),
    }),
  ),
  episode_word: field.name(40),
  several_at_once: z.boolean(),
  map: z.nullable(z.enum(['body', ...bodyParts.map((part) => part.key)])),
  place_group_uuid: z.nullable(id),
});

export const historyQuery = z.object({
  from: z.optional(field.day),
  to: field.day,
  place: z.optional(z.string()),
});

const intensity = whole(1, 10);

/**
 * Has no optional part except a place's icon, so details are sent complete. A single new reading
 * can go through `intensity_update` of an episode change instead.
 */
const details = z.object({
  place: z.nullable(z.object({ key: id, name: label, icon: z.optional(field.icon) })),
  intensity_updates: z.array(z.object({ at: field.instant, intensity })),
  grouped_labels: z.array(
    z.object({ group_uuid: id, name: field.name(80), labels: z.array(label) }),
  ),
  note: z.nullable(field.text(2000)),
});

export const newEpisode = z.object({
  symptom_uuid: id,
  started_at: z.optional(field.instant),
  details: z.optional(details),
});

/**
 * A missing field leaves the episode as it is, whereas `ended_at: null` opens it again.
 */
export const episodeChange = z.partial(
  z.object({
    started_at: field.instant,
    ended_at: z.nullable(field.instant),
    details,
    intensity_update: z.object({ intensity }),
  }),
);

/**
 * A fraction from 0 to 1, used for a stroke's width as well as its coordinates.
 */
const share = z.number().check(z.gte(0), z.lte(1));

const stroke = z.object({
  tool: z.enum(['pencil', 'eraser']),
  width: share,
  points: z
    .array(z.object({ x: share, y: share }))
    .check(z.minLength(1), z.maxLength(mostStrokePoints)),
});

export const drawing = z.object({ strokes: z.array(stroke).check(z.maxLength(mostStrokes)) });

/**
 * The first shape that fits wins, and unknown keys are dropped: a body with both fields is read as
 * a medicine.
 */
export const newRemedy = z.union([
  z.object({ medicine_uuid: id }),
  z.object({ action: field.name(120) }),
]);

export const usedRemedy = z.union([z.object({ remedy_uuid: id }), newRemedy]);

export const newUse = z.partial(z.object({ episode_uuid: id, used_at: field.instant }));

/**
 * For `helped`, null is a value of its own and differs from leaving the field out.
 */
export const useChange = z.object({
  expected_revision: z.int(),
  used_at: z.optional(field.instant),
  helped: z.optional(z.nullable(z.enum(['no', 'partly', 'yes', 'unsure']))),
});

/**
 * Both modes need a valid `every` and a list of weekdays, but that list may be empty unless the
 * mode is `weekdays`.
 */
const schedule = z
  .object({
    mode: z.enum(['every', 'weekdays']),
    every: whole(1, 60),
    weekdays: z.array(whole(0, 6)).check(distinct()),
    times: z.array(field.clockTime).check(z.minLength(1), z.maxLength(6), distinct()),
    places: z.nullable(z.array(id).check(z.minLength(1))),
    stop_after_days: z.nullable(z.int().check(z.gte(1))),
    reminder_level: z.nullable(level),
  })
  .check(z.refine(({ mode, weekdays }) => mode === 'every' || weekdays.length > 0, 'Choose a day'));

export const scheduleChange = z.object({ schedule: z.nullable(schedule) });

export const mark = z.object({ status: z.nullable(z.literal('done')) });

/**
 * Amounts go in quarters: 0.75 is accepted, 0.3 isn't.
 */
export const keptMedicine = z.object({
  name: field.name(120),
  strength: z.nullable(field.name(60)),
  form: z.enum(['tablet', 'capsule', 'softgel', 'drops', 'other']),
  amount: z.number().check(z.gte(0.25), z.lte(100), z.multipleOf(0.25)),
});
