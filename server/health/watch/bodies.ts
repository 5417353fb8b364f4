import * as z from 'zod/mini';
import * as field from '../../schemas.ts';

/** The data uploaded by a phone, which the client forwards without parsing it. */

const stretch = { started_at: field.instant, ended_at: field.instant };
const stageSpan = z.object({ stage: z.enum(['deep', 'rem', 'light', 'awake']), ...stretch });
const stepCount = z.int().check(z.gte(0), z.lte(1_000_000));
/** A day can have 25 hours. */
const wholeDay = z.maxLength(25 * 12);

const uploadedSleep = z.object({
  ...stretch,
  stage_spans: z.optional(z.array(stageSpan).check(z.maxLength(500))),
});

/** The lists have one value for every five minutes. Kinds without read permission are omitted. */
const uploadedDay = z.object({
  day: field.day,
  /** The day's midnight in the phone's time zone. */
  started_at: field.instant,
  heart_rate: z.optional(z.array(z.nullable(z.int().check(z.gte(1), z.lte(300)))).check(wholeDay)),
  steps: z.optional(z.array(stepCount).check(wholeDay)),
  /** Steps of this day whose time is unknown. */
  untimed_steps: z.optional(stepCount),
  exercise_sessions: z.optional(
    z
      .array(
        z.object({
          external_id: field.name(),
          kind: field.name(80),
          started_at: field.instant,
          minutes: z.int().check(z.gte(0), z.lte(1500)),
        }),
      )
      .check(z.maxLength(100)),
  ),
});

export const readingsBody = z.object({
  sleep: z.array(uploadedSleep).check(z.maxLength(100)),
  days: z.array(uploadedDay).check(z.maxLength(62)),
});

export const typedSleep = z.object({ ...stretch, ended_at: z.optional(field.instant) });

export type UploadedSleep = z.infer<typeof uploadedSleep>;
export type UploadedDay = z.infer<typeof uploadedDay>;
export type UploadedReadings = z.infer<typeof readingsBody>;
