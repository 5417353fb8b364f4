/*
 * Schemas with which the note routes check request bodies and the notebook's query before anything
 * reaches the notebook.
 */
import * as z from 'zod/mini';
import { longestTitle } from '#/apps/notes/records.ts';
import * as field from '../schemas.ts';

const id = field.name(64);

/**
 * Query values are strings, so this is an enum instead of a boolean.
 */
export const listing = z.object({ trash: z.optional(z.enum(['true', 'false'])) });
export const newPage = z.object({ parent_id: z.nullable(id) });
export const move = z.object({ new_parent_id: z.nullable(id) });
export const decoration = z.object({ icon: field.icon, color: z.optional(field.color) });
export const checkpoint = z.object({ expected_version: z.int() });
export const restore = z.object({ revision_id: id });

export const draft = z.extend(checkpoint, {
  title: field.name(longestTitle),
  body: field.text(1_000_000),
});

export const search = z.object({
  query: field.name(1000),
  limit: z.int().check(z.gte(1), z.lte(100)),
});
