import type { Context, Hono } from 'hono';
import { createMiddleware } from 'hono/factory';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { Store } from './store.ts';
import type { Vault } from './vault.ts';

/** All that one folder adds to the server. */
export interface Family {
  /** By their path under `/api/v1/`. They stand behind the sign-in. */
  routes: Record<string, Routes[]>;
  /** The same, for what is answered without a sign-in. */
  publicRoutes?: Record<string, Routes[]>;
  /** Written in this order, each once into a data folder, which remembers its name. */
  samples?: Record<string, Sample>;
}

/** Adds routes. A request that writes is kept whole, or not at all when it is refused or fails. */
export type Routes = (api: Api, services: Services) => void;

/** Writes a few weeks of believable records for the sample user. */
export type Sample = (services: Services, userId: string) => void;

/** What every family works with. */
export interface Services {
  store: Store;
  /** For what must not stand in the store in the clear. */
  vault: Vault;
  now(): Date;
  /** Lets time pass, for work that goes on after its request. */
  wait(ms: number): Promise<void>;
  /** The time zone of the sample's life, and of requests that name none. */
  zone: string;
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

/** Gives a record, or answers 404. */
export function found<T>(record: T | undefined, what: string): T {
  if (record === undefined) throw new Refusal(404, `${what} not found`);
  return record;
}

/** Stands before the routes that only an administrator may use. */
export const adminsOnly = createMiddleware<Signed>(async (c, next) => {
  if (c.get('signedIn').role !== 'admin') throw new Refusal(403, 'Only admins can do this');
  await next();
});
