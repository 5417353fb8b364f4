/*
 * Declares what the requests about jobs may contain, as zod schemas built from shared field rules.
 * Bodies that create something list their fields in full, while those that change something go
 * through `someOf`, so that a client sends only what differs. In these, null is a value of its own
 * and not the same as leaving a field out. Choices are taken from the lists and labels of the
 * app's records, so a new entry there is accepted here as well.
 */
import * as z from 'zod/mini';
import {
  addableEventKinds,
  closeReasonLabels,
  jobStageOrder,
  keysOf,
  lookingModes,
  ruleKindLabels,
} from '#/apps/jobs/records.ts';
import { companyShelves } from '#/ui/app/reply.ts';
import * as field from '../schemas.ts';

/** Accepts any subset of these fields, and no others. */
const someOf = <Shape extends z.core.$ZodLooseShape>(shape: Shape) =>
  z.pipe(
    z.partial(z.object(shape)),
    z.transform((given) => given as Partial<z.output<z.ZodMiniObject<Shape>>>),
  );

const uuid = field.name(64);
/**
 * Query values arrive as text, so '20' is turned into 20 first. A missing value becomes `unless`.
 * Both limits are included, and a number beyond them is refused and not cut down: `limit` takes 50
 * but not 51.
 */
const count = (most: number, unless: number) =>
  z._default(z.pipe(z.coerce.number(), z.int().check(z.gte(0), z.lte(most))), unless);

export const dayQuery = z.object({ date: z.optional(field.day) });
export const findQuery = z.object({ q: field.text(2000), limit: count(50, 8) });
/**
 * Pages count from 0.
 */
export const pageQuery = z.object({ page: count(100_000, 0), size: count(200, 50) });

export const onDay = z.object({ on: field.day });
export const onDate = z.object({ date: field.day });
/**
 * A move carries its day too, as `onDay` is extended.
 */
export const stageMove = z.extend(onDay, { to_stage: z.enum(jobStageOrder) });
export const closing = z.extend(onDay, { reason: z.enum(keysOf(closeReasonLabels)) });

export const roleChange = someOf({ notes: field.text(50_000) });

export const applicationChange = someOf({
  pass_reason: z.nullable(field.text(2000)),
  next_action: z.nullable(field.text(500)),
  next_action_due: z.nullable(field.day),
  next_action_time: z.nullable(field.clockTime),
});

/**
 * The last three may be left out and then arrive as null, so the code that reads an event finds
 * them set in either case. Rounds count from 1.
 */
export const newEvent = z.object({
  kind: z.enum(addableEventKinds),
  at: field.day,
  body: field.text(),
  round: z._default(z.nullable(z.int().check(z.gte(1))), null),
  scheduled_at: z._default(z.nullable(field.instant), null),
  with_whom: z._default(z.nullable(field.text(500)), null),
});

export const newFile = z.object({
  file_id: uuid,
  kind: z.literal('cv'),
  tailoring: z.array(field.text(500)),
});

/**
 * Needs at least one company. `why` may be missing or null; `move` in companies.ts stores null for
 * both.
 */
export const shelfMove = z.object({
  company_uuids: z.array(uuid).check(z.minLength(1)),
  shelf: z.enum(companyShelves),
  rule_uuid: z.optional(uuid),
  why: z.nullish(field.text(2000)),
});

export const companyChange = someOf({
  shelf_why: z.nullable(field.text(2000)),
  sector: z.nullable(field.text(200)),
  notes: field.text(50_000),
});

export const profileChange = someOf({
  headline: field.text(500),
  summary: field.text(2000),
  places: z.array(z.object({ name: field.text(200), note: field.text(1000) })),
  pay_now: z.nullable(field.quantity),
  pay_floor: z.nullable(field.quantity),
  pay_currency: z.nullable(field.currency),
  looking: z.enum(keysOf(lookingModes)),
  about_md: field.text(50_000),
});

export const newCorrection = z.object({ text: field.name(2000), said_on: field.day });

/**
 * Plain shapes and not schemas, because `someOf` takes a shape; the create and change forms can
 * thus share them.
 */
const named = { name: field.name(80), looks_for: field.name(1000) };

const flag = { ...named, kind: z.enum(['good', 'issue']) };
export const newFlag = z.object(flag);
/**
 * Icon and colour can only be changed later; `newFlag` doesn't know them.
 */
export const flagChange = someOf({
  ...flag,
  icon: field.name(),
  colour: z.int().check(z.gte(0), z.lte(7)),
});

const rule = { ...named, kind: z.enum(keysOf(ruleKindLabels)) };
export const newRule = z.object(rule);
export const ruleChange = someOf(rule);

/**
 * Repeated ids and an empty list pass this check.
 */
export const order = z.object({ uuids: z.array(uuid) });
