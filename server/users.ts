/*
 * Creates user records and opens sessions, keeping both in the store under the owner 'server'
 * rather than under a user's id. A user is saved with a hashed password; a session is saved with
 * the digest of its refresh token, while the token itself goes to the caller. The user's id links
 * them: a session carries it as user_id and the access token as sub.
 */
import { randomUUID } from 'node:crypto';
import type { Account, UserProfile } from '#/api/iamRecords.ts';
import type { TokenPair } from '#/api/tokens.ts';
import type { Services } from './family.ts';
import { digestOf, hashPassword, randomToken, signAccessToken } from './secrets.ts';
import type { Store } from './store.ts';

/** A user as the server keeps one. */
export interface User extends Account, Pick<UserProfile, 'headline' | 'about' | 'email'> {
  /** An address that its link has not confirmed yet. */
  pending_email?: { address: string; expires_at: string; token_digest: string } | null;
  password_hash: string;
  is_approved: boolean;
  status: 'active' | 'pending';
  created_at: string;
}

/** One signed-in device. Its refresh token works once. */
export interface Session {
  id: string;
  user_id: string;
  refresh_digest: string;
  user_agent: string | null;
  last_active_at: string;
}

export const usersOf = (store: Store) => store.records<User>('users', 'server');
export const sessionsOf = (store: Store) => store.records<Session>('sessions', 'server');

export function createUser(
  { store, now }: Services,
  { username, email, password }: { username: string; email: string; password: string },
  rights: Pick<User, 'role' | 'is_approved' | 'status'>,
): User {
  // The address starts unverified, whatever the rights say. Role, approval and status have no
  // defaults here, so the caller must decide them.
  const user: User = {
    id: randomUUID(),
    name: username,
    display_name: null,
    avatar_id: null,
    headline: '',
    about: '',
    email: { address: email, verified: false },
    password_hash: hashPassword(password),
    created_at: now().toISOString(),
    ...rights,
  };
  return usersOf(store).save(user.id, user);
}

/** Starts a session, or goes on with one, and gives its new pair of tokens. */
export function openSession(
  { store, now, accessTokenSeconds }: Services,
  session: Pick<Session, 'id' | 'user_id' | 'user_agent'>,
): TokenPair {
  const refreshToken = randomToken();
  // Saving under the same id replaces the earlier digest, so the refresh token given out before
  // stops matching. The plain token is not stored and cannot be read back later.
  sessionsOf(store).save(session.id, {
    ...session,
    refresh_digest: digestOf(refreshToken),
    last_active_at: now().toISOString(),
  });
  // exp is in whole seconds, not milliseconds: at 1,000,900 ms with accessTokenSeconds of 900, it
  // is 1000 + 900 = 1900.
  return {
    access_token: signAccessToken(store, {
      sub: session.user_id,
      sid: session.id,
      exp: Math.floor(now().getTime() / 1000) + accessTokenSeconds,
      jti: randomToken().slice(0, 8),
    }),
    refresh_token: refreshToken,
  };
}
