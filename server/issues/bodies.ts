/*
 * Describes the request bodies for projects, issues and what belongs to them, so that wrong input
 * is rejected before it is used. Small rules such as `name`, `markdown` and `within` are shared,
 * and larger schemas extend smaller ones. The form types are inferred from their schemas, so the
 * two can't drift apart.
 */
import * as z from 'zod/mini';
import { issuePriorities } from '#/apps/issues/records.ts';
import { isReminderComplete } from '#/apps/issues/when/reminders.ts';
import * as field from '../schemas.ts';

const name = field.name(255);
const markdown = field.text(20_000);
/**
 * Needs two digits on each side: 07:05 and 23:59 pass, 7:05 and 24:00 don't.
 */
const time = z.string().check(z.regex(/^([01]\d|2[0-3]):[0-5]\d$/, 'Enter the time as HH:MM.'));
/**
 * Whole numbers with both ends included: `within(0, 7)` allows eight values.
 */
const within = (least: number, most: number) => z.int().check(z.gte(least), z.lte(most));

/**
 * The key may be left out. If given, the pattern covers all of it: AB and WEB2 pass, a single
 * letter or lower case doesn't.
 */
export const projectForm = z.object({
  name,
  key: z.optional(z.string().check(z.regex(/^[A-Z0-9]{2,8}$/, 'A key has 2–8 letters or digits.'))),
  icon: field.icon,
  color: field.color,
});
export type ProjectForm = z.infer<typeof projectForm>;

export const archiving = z.object({ archived: z.boolean() });

export const typeForm = z.object({
  name,
  icon: field.name(200),
  color: within(0, 7),
  description_template: markdown,
});
export type TypeForm = z.infer<typeof typeForm>;

/**
 * Nullable isn't optional: `parent_id` and `issue_type_id` must be sent, with null for none.
 */
export const issueFields = z.object({
  name,
  description: markdown,
  priority: z.enum(issuePriorities),
  project_id: z.int(),
  status_id: z.int(),
  parent_id: z.nullable(z.int()),
  issue_type_id: z.nullable(z.int()),
});

const date = z.object({
  scheduled_on: z.nullable(field.day),
  scheduled_time: z.nullable(time),
  rough_when: field.text(255),
  timezone: field.zone,
});

/**
 * The date fields may each be left out here, unlike in `when`, which requires them. A field that
 * is sent must still meet its rule.
 */
export const newIssue = z.extend(issueFields, {
  ...z.partial(date).shape,
  staged: z.optional(z.boolean()),
});

/** Only the fields for the reminder's own kind are used, so only those are required. */
const reminder = z
  .object({
    kind: z.enum(['saturday_before', 'hours_before', 'absolute']),
    time: z.nullish(field.text(16)),
    hours: z.nullish(z.number()),
    at: z.nullish(field.instant),
  })
  .check(z.refine(isReminderComplete, 'This reminder is not complete.'));

/**
 * Holds the complete schedule: an issue without reminders or repetition sends an empty list and
 * null. `every` goes from 1 to 120 for weeks and months alike.
 */
export const when = z.extend(date, {
  reminders: z.array(reminder).check(z.maxLength(50, 'An issue has at most 50 reminders.')),
  repeat: z.nullable(z.object({ unit: z.enum(['weeks', 'months']), every: within(1, 120) })),
});

export const staging = z.object({
  issue_ids: z.array(z.int()),
  staged: z.boolean(),
  restore_closed: z.optional(z.boolean()),
});

export const move = z.object({ target_id: z.int(), position: z.enum(['before', 'after']) });
export const tick = z.object({ done: z.boolean() });
export const dayRange = z.object({ start: field.day, end: field.day });

export const link = z.object({ target_id: z.int(), relation: z.enum(['related', 'depends_on']) });
/**
 * A note's id is text, unlike the whole numbers that identify issues.
 */
export const noteLink = z.object({ note_id: field.name(64), title: field.text(1000) });

/**
 * At least one character must not be white space, so a comment of only spaces or line breaks is
 * rejected.
 */
export const comment = z.object({
  body: markdown.check(z.regex(/\S/, 'This text is missing')),
  reply_to_id: z.nullable(z.int()),
});

/**
 * Either an existing target or the fields for a new task. The options are tried in order, so a
 * body with a valid `target_id` matches the first, and a `name` sent along with it is dropped.
 */
export const task = z.union([
  z.object({ target_id: z.int() }),
  z.object({ name, phase: z.enum(['before', 'after']), scheduled_on: z.nullable(field.day) }),
]);

export const followUp = z.object({ kind: z.enum(['next_visit', 'doctor', 'task']), name });

export const registration = z.object({ name: field.name(120), registration_id: field.name(120) });
