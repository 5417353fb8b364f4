import type { Context, Hono } from 'hono';
import { createMiddleware } from 'hono/factory';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type * as z from 'zod/mini';
import type { Store } from './store.ts';
import type { Vault } from './vault.ts';

/** What every family works with. */
export interface Services {
  store: Store;
  /** For what must not stand in the store in the clear. */
  vault: Vault;
  now(): Date;
  /** How long an access token is accepted, in seconds. */
  accessTokenSeconds: number;
  /** Prints a line to whoever runs the server, such as a confirmation link. */
  say(line: string): void;
}

export interface SignedIn {
  /** The user's id: the owner of all records a request may touch. */
  userId: string;
  sessionId: string;
  role: string;
}

interface Signed {
  Variables: { signedIn: SignedIn };
}
export type Api = Hono<Signed>;
export type Request = Context<Signed>;

/** One family of the interface: its routes under `/api/v1/<name>`, behind the sign-in. */
export interface Family {
  name: string;
  routes(api: Api, services: Services): void;
  /** Routes under the same name that answer without a sign-in. */
  publicRoutes?(api: Api, services: Services): void;
  /** Writes a few weeks of believable records for the sample user at first start. */
  sample?(services: Services, userId: string): void;
}

/** A failure answer: `detail` is a text, an object with message and code, or a list of problems. */
export class Refusal extends Error {
  readonly status: ContentfulStatusCode;
  readonly detail: unknown;

  constructor(status: ContentfulStatusCode, detail: unknown) {
    super(typeof detail === 'string' ? detail : `Refused with ${status}`);
    this.status = status;
    this.detail = detail;
  }
}

/** Stands before the routes that only an administrator may use. */
export const adminsOnly = createMiddleware<Signed>(async (c, next) => {
  if (c.get('signedIn').role !== 'admin') throw new Refusal(403, 'Only admins can do this');
  await next();
});

/** Reads a JSON body and checks its form. */
export async function readBody<T>(c: Request, schema: z.ZodMiniType<T>): Promise<T> {
  const result = schema.safeParse(await c.req.json().catch(() => null));
  if (result.success) return result.data;
  const problems = result.error.issues.map((issue) => ({
    loc: ['body', ...issue.path],
    msg: `Value error, ${issue.message}`,
  }));
  throw new Refusal(422, problems);
}

/** One page of a list, by the query's `page` (from 0) and `page_size`. */
export function pageOf<T>(c: Request, items: T[]) {
  const page = Math.max(0, Number(c.req.query('page')) || 0);
  const pageSize = Math.min(200, Math.max(1, Number(c.req.query('page_size')) || 25));
  return {
    page,
    page_size: pageSize,
    total: items.length,
    page_items: items.slice(page * pageSize, (page + 1) * pageSize),
  };
}

/** Gives a record, or answers 404. */
export function found<T>(record: T | undefined, what: string): T {
  if (record === undefined) throw new Refusal(404, `${what} not found`);
  return record;
}
