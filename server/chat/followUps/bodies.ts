/*
 * Describes the request bodies and the query with which a client saves, changes, deletes or
 * previews a follow-up. Besides the range of single fields, the refinements check fields that
 * depend on one another. The schedule has a schema of its own, which is nested in the follow-up's
 * body and also serves for a preview.
 */
import * as z from 'zod/mini';
import * as field from '../../schemas.ts';

const whole = (least: number, most: number) => z.int().check(z.gte(least), z.lte(most));

/**
 * Weekdays count from Monday as 0 to Sunday as 6, and an ordinal of -1 means the last one in the
 * month. An end equal to the start is refused.
 */
export const scheduleBody = z
  .object({
    frequency: z.enum(['once', 'daily', 'weekly', 'monthly', 'yearly', 'interval']),
    every: whole(1, 365),
    interval_unit: z.enum(['minutes', 'hours', 'days']),
    weekdays: z.array(whole(0, 6)).check(z.maxLength(7)),
    monthly_mode: z.enum(['date', 'nth_weekday', 'last_day']),
    month_day: z.nullable(whole(1, 31)),
    ordinal: z.literal([1, 2, 3, 4, 5, -1]),
    weekday: z.nullable(whole(0, 6)),
    starts_at: field.instant,
    ends_at: z.nullable(field.instant),
    max_runs: z.nullable(whole(1, 999_999)),
    timezone: field.zone,
  })
  .check(
    z.refine(
      ({ frequency, weekdays }) => frequency !== 'weekly' || weekdays.length > 0,
      'Choose at least one weekday.',
    ),
    z.refine(
      ({ starts_at, ends_at }) => !ends_at || ends_at > starts_at,
      'The end must be after the start.',
    ),
  );

/**
 * The address is checked for 'email' and 'both'; a missing one is tested as an empty text and
 * fails the pattern.
 */
export const followUpBody = z
  .object({
    title: field.name(120),
    instructions: field.name(8000),
    schedule: scheduleBody,
    notification_mode: z.enum(['never', 'always', 'conditional']),
    condition: field.text(2000),
    channel: z.enum(['inbox', 'email', 'both']),
    recipient_email: z.nullable(field.text(320)),
    notify_on_failure: z.boolean(),
    expected_revision: z.int(),
  })
  .check(
    z.refine(
      (body) => body.notification_mode !== 'conditional' || body.condition.trim() !== '',
      'Say when to notify you.',
    ),
    z.refine(
      (body) => body.channel === 'inbox' || /^[^\s@]+@[^\s@]+$/.test(body.recipient_email ?? ''),
      'Enter an email address.',
    ),
  );

export const actionBody = z.object({
  action: z.enum(['pause', 'resume', 'skip', 'retry']),
  expected_revision: z.int(),
});

/**
 * Query values arrive as text, so '3' has to become 3 before it is compared with a stored
 * revision.
 */
export const revisionQuery = z.object({ expected_revision: z.coerce.number() });
