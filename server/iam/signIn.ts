/*
 * Handles passwords and sessions. Signing in checks the user and opens a session, refreshing
 * renews it, and signing up creates an account that waits for approval and gets no tokens. The
 * routes for a user's devices work only on the sender's own sessions and tell the current one by
 * the session id of the request. Removing a session also ends its access tokens, because
 * `signedInBy` looks the session up for each token.
 */
import * as z from 'zod/mini';
import type { SignedInSession } from '#/api/iamRecords.ts';
import { signUpSchema } from '#/shell/signIn/signInRules.ts';
import { found, Refusal, type Request, type Routes } from '../family.ts';
import { readBody, userOf } from '../requests.ts';
import { sendConfirmation } from './emailAddress.ts';
import { hashPassword, isPassword } from './secrets.ts';
import { openSession, renewSession, type Session, sessionsOf, sessionsOfUser } from './sessions.ts';
import { changeUser, createUser, requirePassword, senderOf, userByLogin } from './users.ts';

/** A user's password and signed-in devices. */
export const deviceRoutes: Routes = (api, { store }) => {
  const mine = (c: Request) => sessionsOfUser(store, userOf(c));
  const isCurrent = (c: Request, { id }: Session) => id === c.get('signedIn').sessionId;
  const signOutOthers = (c: Request) => {
    for (const session of mine(c)) {
      if (!isCurrent(c, session)) sessionsOf(store).remove(session.id);
    }
  };

  api.post('/user/me/password', async (c) => {
    const { current_password, new_password } = await readBody(c, passwordBody);
    const user = senderOf(c, store);
    requirePassword(user, current_password);
    changeUser(store, user, { password_hash: hashPassword(new_password) });
    // Whoever signed in elsewhere with the old password has to sign in again; the device that made
    // the change stays signed in.
    signOutOthers(c);
    return c.body(null, 204);
  });

  api.get('/user/me/sessions', (c) => {
    const sessions = mine(c).map((session): SignedInSession => {
      const { id, user_agent, last_active_at } = session;
      return { id, user_agent, current: isCurrent(c, session), last_active_at };
    });
    // Puts the current device first, as true counts as 1 and false as 0. The sort is stable, so
    // the others stay ordered by last activity: A, B (current), C becomes B, A, C.
    return c.json({ data: sessions.sort((one, other) => +other.current - +one.current) });
  });
  api.delete('/user/me/sessions/:id', (c) => {
    // Searching only the sender's sessions keeps users from signing out each other's devices.
    const wanted = mine(c).find(({ id }) => id === c.req.param('id'));
    sessionsOf(store).remove(found(wanted, 'Device').id);
    return c.body(null, 204);
  });
  api.post('/user/me/sessions/revoke-others', (c) => {
    signOutOthers(c);
    return c.body(null, 204);
  });
};

/** Signing in and renewing the session. */
export const signInRoutes: Routes = (api, services) => {
  const { store } = services;
  api.get('/health', (c) => c.json({ service: 'ostrel-iam', status: 'healthy' }));

  api.post('/auth/password/sign-in', async (c) => {
    const { login, password } = await readBody(c, signInBody);
    const user = userByLogin(store, login);
    // An unknown login and a wrong password share one refusal, so that the answer doesn't show
    // which names exist.
    if (!user || !isPassword(password, user.password_hash)) {
      throw new Refusal(401, 'Invalid credentials');
    }
    // Comes after the password check, so only someone who knows the password learns that the
    // account is waiting.
    if (!user.is_approved || user.status !== 'active') {
      const message = 'This account is not approved yet';
      throw new Refusal(403, { code: 'not_approved', message });
    }
    return c.json({ data: openSession(services, user.id, userAgent(c)) });
  });

  api.post('/auth/password/sign-up', async (c) => {
    const body = await readBody(c, signUpSchema);
    // A name is also compared with addresses and an address with names, because either can be used
    // as a login. Pending addresses don't count: two accounts may wait for the same one, and the
    // first to confirm it gets it.
    if (userByLogin(store, body.username) || userByLogin(store, body.email)) {
      throw new Refusal(409, { code: 'taken', message: 'This name or email is taken' });
    }
    // Without `as const`, the role and status would be plain strings, which `createUser` doesn't
    // accept.
    const rights = { role: 'user', is_approved: false, status: 'pending' } as const;
    // The account is created first, with `email` null. The address from the form is stored only as
    // pending.
    sendConfirmation(services, c, createUser(services, body, rights), body.email);
    return c.body(null, 204);
  });

  api.post('/auth/token/refresh', async (c) => {
    const { refresh_token } = await readBody(c, refreshBody);
    return c.json({ data: renewSession(services, refresh_token, userAgent(c)) });
  });
};

const userAgent = (c: Request) => c.req.header('User-Agent') ?? null;

const signInBody = z.object({ login: z.string(), password: z.string() });
const refreshBody = z.object({ refresh_token: z.string() });
/**
 * The new password must meet the sign-up rules, while the current one may be any text, as it is
 * only compared with the stored hash.
 */
const passwordBody = z.object({
  current_password: z.string(),
  new_password: signUpSchema.shape.password,
});
