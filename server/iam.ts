/*
 * Takes an account from sign-up to a session. Sign-up creates a pending user, an administrator
 * approves it, and only then does sign-in open a session, which a refresh token can renew.
 * `signInRoutes` holds what has to work without a token, and `iam` holds the administrator's part.
 * Both work on the same stored users, and `isLogin` decides for sign-in and sign-up alike which
 * user a name or email means.
 */
import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import * as z from 'zod/mini';
import type { UserListItem } from '#/api/iamRecords.ts';
import { signUpSchema } from '#/shell/signIn/signInRules.ts';
import { originOf, sendEmailLink } from './account.ts';
import {
  type Api,
  adminsOnly,
  type Family,
  found,
  pageOf,
  Refusal,
  type Request,
  readBody,
  type Services,
} from './family.ts';
import { digestOf, isPassword, randomToken } from './secrets.ts';
import { createUser, openSession, sessionsOf, type User, usersOf } from './users.ts';

/** What answers before anybody has signed in: the health probe, sign-in, sign-up, renewal. */
export function signInRoutes(services: Services): Api {
  const { store } = services;
  const api: Api = new Hono();

  api.get('/iam/health', (c) => c.json({ service: 'ostrel-iam', status: 'healthy' }));

  api.post('/iam/auth/password/sign-in', async (c) => {
    const { login, password } = await readBody(c, signInBody);
    const user = usersOf(store)
      .list()
      .find((one) => isLogin(one, login));
    // An unknown login and a wrong password get the same answer, which doesn't tell whether the
    // account exists.
    if (!user || !isPassword(password, user.password_hash)) {
      throw new Refusal(401, 'Invalid credentials');
    }
    // Checked after the password, so only someone who knows it learns that the account is waiting
    // for approval.
    if (!user.is_approved || user.status !== 'active') {
      throw new Refusal(403, { code: 'not_approved', message: 'This account is not approved yet' });
    }
    // Each sign-in gets an id of its own, so several devices can be signed in side by side.
    const session = { id: randomUUID(), user_id: user.id, user_agent: userAgent(c) };
    return c.json({ data: openSession(services, session) });
  });

  api.post('/iam/auth/password/sign-up', async (c) => {
    const body = await readBody(c, signUpSchema);
    // Both the new name and the new email are compared with the names and emails of all users.
    // Sign-in accepts either, so a name that equals another user's email would make a login
    // ambiguous.
    const taken = usersOf(store)
      .list()
      .some((user) => isLogin(user, body.username) || isLogin(user, body.email));
    if (taken) throw new Refusal(409, { code: 'taken', message: 'This name or email is taken' });
    const user = createUser(services, body, {
      role: 'user',
      is_approved: false,
      status: 'pending',
    });
    sendEmailLink(services, user, body.email, originOf(c));
    return c.body(null, 204);
  });

  api.post('/iam/auth/token/refresh', async (c) => {
    // Sessions hold only the digest of a refresh token, so the token that was sent is digested
    // before the search.
    const digest = digestOf((await readBody(c, refreshBody)).refresh_token);
    const session = sessionsOf(store)
      .list()
      .find((one) => one.refresh_digest === digest);
    if (!session) throw new Refusal(401, 'This sign-in has ended');
    // The session keeps its id and user, while its user agent is updated to the one that renews
    // it.
    return c.json({ data: openSession(services, { ...session, user_agent: userAgent(c) }) });
  });

  return api;
}

/** The administrator's list of users. */
export const iam: Family = {
  name: 'iam',
  routes: (api, { store }) => {
    // Users are reduced to list items before they are put into a page, so password hashes don't
    // get into the answer.
    api.get('/user/', adminsOnly, (c) =>
      c.json({ data: pageOf(c, usersOf(store).list().map(listItemOf)) }),
    );
    api.post('/user/:id/approve', adminsOnly, (c) => {
      const user = found(usersOf(store).get(c.req.param('id')), 'User');
      // The record is saved as a whole, so the other fields have to be copied. Sign-in requires
      // both `is_approved` and the status `active`.
      usersOf(store).save(user.id, { ...user, is_approved: true, status: 'active' });
      return c.json({ data: { name: user.name } });
    });
  },
  sample: (services) => {
    // These two stay pending, so the sample has accounts to approve. Their random passwords are
    // not shown anywhere here.
    for (const username of ['mara', 'tobias']) {
      createUser(
        services,
        { username, email: `${username}@example.com`, password: randomToken() },
        { role: 'user', is_approved: false, status: 'pending' },
      );
    }
  },
};

/**
 * Ignores case. A user without an email has no address to compare, which never equals a login.
 */
const isLogin = (user: User, login: string) =>
  [user.name, user.email?.address].some((known) => known?.toLowerCase() === login.toLowerCase());

const userAgent = (c: Request) => c.req.header('User-Agent') ?? null;

function listItemOf({ id, name, role, is_approved, status }: User): UserListItem {
  return { id, name, role, is_approved, status };
}

const signInBody = z.object({ login: z.string(), password: z.string() });
const refreshBody = z.object({ refresh_token: z.string() });
