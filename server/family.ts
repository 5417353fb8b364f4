import type { Context, Hono } from 'hono';
import { createMiddleware } from 'hono/factory';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { Store } from './store.ts';
import type { Vault } from './vault.ts';

/** Everything that one folder adds to the server. */
export interface Family {
  /** By path under `/api/v1/`. They require a sign-in. */
  routes: Record<string, Routes[]>;
  /** The same, without a sign-in. */
  publicRoutes?: Record<string, Routes[]>;
  /** Written in this order, each once per data folder, where its name is stored. */
  samples?: Record<string, Sample>;
}

/** Adds routes. A request's writes are all saved, or none of them if it is rejected or fails. */
export type Routes = (api: Api, services: Services) => void;

/** Writes a few weeks of realistic records for the sample user. */
export type Sample = (services: Services, userId: string) => void;

/** What all families share. */
export interface Services {
  store: Store;
  /** Encrypts values that must not be in the store in plain text. */
  vault: Vault;
  now(): Date;
  /** Waits, for work that continues after its request. */
  wait(ms: number): Promise<void>;
  /** The time zone of the sample data, and of requests without one. */
  zone: string;
  /** How long an access token is valid, in seconds. */
  accessTokenSeconds: number;
  /** Prints a line for the person who runs the server, such as a confirmation link. */
  say(line: string): void;
}

export interface SignedIn {
  /** The user's id: the owner of all records that a request can access. */
  userId: string;
  sessionId: string;
  role: string;
}

interface Signed {
  Variables: { signedIn: SignedIn };
}
export type Api = Hono<Signed>;
export type Request = Context<Signed>;

/** An error response: `detail` is a text, an object with message and code, or a list of problems. */
export class Refusal extends Error {
  readonly status: ContentfulStatusCode;
  readonly detail: unknown;

  constructor(status: ContentfulStatusCode, detail: unknown) {
    super(typeof detail === 'string' ? detail : `Refused with ${status}`);
    this.status = status;
    this.detail = detail;
  }
}

/** Returns the record, or responds with 404. */
export function found<T>(record: T | undefined, what: string): T {
  if (record === undefined) throw new Refusal(404, `${what} not found`);
  return record;
}

/** For routes that only administrators can use. */
export const adminsOnly = createMiddleware<Signed>(async (c, next) => {
  if (c.get('signedIn').role !== 'admin') throw new Refusal(403, 'Only admins can do this');
  await next();
});
