import type * as z from 'zod/mini';
import { Refusal, type Request } from './family.ts';

/** The id of the user who sent a request. */
export const userOf = (c: Request): string => c.get('signedIn').userId;

/** Reads and validates a JSON body. */
export async function readBody<T>(c: Request, schema: z.ZodMiniType<T>): Promise<T> {
  const body: unknown = await c.req.json().catch(() => null);
  if (isDeeperThan(deepestBody, body)) throw new Refusal(422, 'This is nested too deeply.');
  return checked('body', body, schema);
}

/** Reads and validates the query. Its values are strings, so numbers need `z.coerce`. */
export function readQuery<T>(c: Request, schema: z.ZodMiniType<T>): T {
  return checked('query', c.req.query(), schema);
}

/** Reads a multipart body. */
export function readForm(c: Request): Promise<FormData> {
  return c.req.formData().catch(() => {
    throw new Refusal(400, 'This upload cannot be read.');
  });
}

/** The only file of a multipart body. `readForm` can still read the other fields. */
export async function readUpload(c: Request, field = 'file'): Promise<File> {
  const file = (await readForm(c)).get(field);
  if (!(file instanceof File)) throw new Refusal(422, 'Send one file.');
  return file;
}

/** One page of a list, by `page` (from 0) and `page_size` in the query. */
export function pageOf<T>(c: Request, items: T[], usualSize = 25) {
  const page = Math.max(0, Number(c.req.query('page')) || 0);
  const pageSize = Math.min(200, Math.max(1, Number(c.req.query('page_size')) || usualSize));
  return {
    page,
    page_size: pageSize,
    total: items.length,
    page_items: items.slice(page * pageSize, (page + 1) * pageSize),
  };
}

function checked<T>(place: 'body' | 'query', value: unknown, schema: z.ZodMiniType<T>): T {
  const result = schema.safeParse(value);
  if (result.success) return result.data;
  const problems = result.error.issues.map((issue) => ({
    loc: [place, ...issue.path],
    msg: `Value error, ${issue.message}`,
  }));
  throw new Refusal(422, problems);
}

/** Far deeper than any record, and far below what would overflow the stack when it is stored. */
const deepestBody = 64;

function isDeeperThan(levels: number, value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levels === 0 || Object.values(value).some((inner) => isDeeperThan(levels - 1, inner));
}
