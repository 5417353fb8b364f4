/*
 * Schemas for the bodies and queries of the journal's requests. Small shared pieces, such as the
 * item union and the time span, are defined once and combined, so a limit changed in one of them
 * applies wherever it is used.
 */
import * as z from 'zod/mini';
import * as field from '../schemas.ts';

const longestText = 200_000;
const id = field.name(100);
/**
 * At most one day; fractions are allowed.
 */
const seconds = z.number().check(z.gte(0), z.lte(86_400));
const place = { id: z.optional(id), position: z.int().check(z.gte(0)) };

/**
 * item_type decides which payload is required, so a note can't carry a recording's fields in place
 * of its text.
 */
const item = z.discriminatedUnion('item_type', [
  z.object({
    ...place,
    item_type: z.literal('note'),
    payload: z.object({ format: z.literal('md'), text: field.text(longestText) }),
  }),
  z.object({
    ...place,
    item_type: z.literal('attachment_ref'),
    payload: z.object({
      kind: z.literal('audio'),
      asset_id: id,
      mime_type: z.optional(field.text(100)),
      duration_seconds: z.optional(seconds),
      transcript: z.optional(field.text(longestText)),
      caption: z.optional(field.text(200)),
    }),
  }),
]);
const items = z.array(item).check(z.minLength(1, 'An entry cannot be empty'), z.maxLength(50));

export const newJournal = z.object({ name: field.name(), privacy: z.literal('private_to_user') });
export const newEntry = z.object({ occurred_at: field.instant, items });
/**
 * revision is the one the editor started from; Entries.edit refuses the change if the stored entry
 * has moved on.
 */
export const entryEdit = z.object({ revision: z.int(), items });

/**
 * Query values arrive as text, so they are converted before the check. With a limit of 200, '20'
 * gives 20 and '200' still passes, while '2.5' and '201' are refused. An empty value converts to 0
 * and passes.
 */
const count = (most: number) =>
  z.optional(z.pipe(z.coerce.number(), z.int().check(z.gte(0), z.lte(most))));
const span = {
  since: z.optional(field.instant),
  until: z.optional(field.instant),
  limit: count(200),
  offset: count(1e9),
};
export const listQuery = z.object(span);
export const searchQuery = z.object({
  ...span,
  q: field.name(1000),
  kind: z.optional(z.enum(['written', 'voice', 'reflection'])),
});
export const daysQuery = z.object({ from: field.day, to: field.day });
export const dateQuery = z.object({ date: field.day });
export const statusQuery = z.object({ status: z.optional(z.enum(['draft', 'complete'])) });

export const newReflection = z.object({
  preset_key: id,
  session_date: field.day,
  timezone: z.optional(field.zone),
});
/**
 * Either field can be sent alone.
 */
export const reflectionChange = z.object({
  preset_key: z.optional(id),
  prose: z.optional(field.text(longestText)),
});
export const reply = z.object({
  content: field.name(20_000),
  audio_asset_id: z.optional(id),
  audio_mime_type: z.optional(field.text(100)),
  audio_duration_seconds: z.optional(seconds),
});
export const keptPage = z.object({ prose: field.name(longestText) });
