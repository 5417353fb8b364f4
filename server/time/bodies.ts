/*
 * Describes the bodies and queries that the time routes accept, as schemas that are checked at run
 * time and from which the types for categories are inferred.
 */
import * as z from 'zod/mini';
import * as field from '../schemas.ts';

const id = field.name(100);
/**
 * Read from the same body as an entry or a rule, whose own schemas drop this key because
 * `z.object` strips what it doesn't name.
 */
export const revision = z.object({ revision: z.int() });
const look = { name: field.name(60), color: z.int(), icon: z.optional(field.icon) };

export const newCategory = z.object({ ...look, parent_id: z.nullable(id) });
export type NewCategory = z.infer<typeof newCategory>;
export const changedCategory = z.object({ ...look, archived: z.boolean(), revision: z.int() });
export type ChangedCategory = z.infer<typeof changedCategory>;
export const categoryPath = z.object({ path: field.name(130) });

/**
 * An entry sent without an end gets null here, which means that it's still running.
 */
export const entry = z.object({
  category_id: id,
  started_at: field.instant,
  ended_at: z._default(z.nullable(field.instant), null),
  note: field.text(500),
});
export const rule = z.object({
  app_id: z.nullable(field.name(300)),
  title_contains: z.nullable(field.name(300)),
  action: z.enum(['category', 'ignore']),
  category_id: z.nullable(id),
});
export const order = z.object({ ids: z.array(id) });
export const device = z.object({
  name: field.name(60),
  kind: z._default(z.enum(['computer', 'phone']), 'computer'),
});
export const range = z.object({ start: field.day, end: field.day });
