import { randomUUID } from 'node:crypto';
import type { TokenPair } from '#/api/tokens.ts';
import { Refusal, type Services, type SignedIn } from '../family.ts';
import type { Store } from '../store.ts';
import { digestOf, randomToken, readAccessToken, signAccessToken, successorOf } from './secrets.ts';
import { usersOf } from './users.ts';

/** Returns the user of an access token; null if it is no longer valid. */
export function signedInBy(services: Services, accessToken: string): SignedIn | null {
  const { store } = services;
  const claims = readAccessToken(services, accessToken);
  const session = claims && sessionsOf(store).get(claims.sid);
  const user = session && usersOf(store).get(session.user_id);
  if (!user) return null;
  if (session.previous_digest && claims.pair === pairOf(session)) {
    sessionsOf(store).save(session.id, { ...session, previous_digest: null });
  }
  return { userId: user.id, sessionId: session.id, role: user.role };
}

/** A signed-in device. Each renewal replaces its refresh token. */
export interface Session {
  id: string;
  user_id: string;
  refresh_digest: string;
  /** Stays valid until the new pair is first used, since the device may never have received that. */
  previous_digest?: string | null;
  user_agent: string | null;
  last_active_at: string;
}

export const sessionsOf = (store: Store) => store.records<Session>('sessions', 'server');

/** Sorted by last activity, latest first. */
export const sessionsOfUser = (store: Store, userId: string): Session[] =>
  sessionsOf(store)
    .list()
    .filter((session) => session.user_id === userId)
    .sort((one, other) => other.last_active_at.localeCompare(one.last_active_at));

/** Starts a session and returns its first pair of tokens. */
export function openSession(
  services: Services,
  userId: string,
  userAgent: string | null,
): TokenPair {
  const session = { id: randomUUID(), user_id: userId, user_agent: userAgent };
  return giveTokens(services, session, randomToken());
}

/** All renewals with the same token return the same successor, so two windows can't sign each other out. */
export function renewSession(
  services: Services,
  refreshToken: string,
  userAgent: string | null,
): TokenPair {
  const digest = digestOf(refreshToken);
  const session = sessionsOf(services.store)
    .list()
    .find((one) => one.refresh_digest === digest || one.previous_digest === digest);
  if (!session) throw new Refusal(401, 'This sign-in has ended');
  const renewed = { ...session, previous_digest: digest, user_agent: userAgent };
  return giveTokens(services, renewed, successorOf(services, refreshToken));
}

const pairOf = ({ refresh_digest }: Session) => refresh_digest.slice(0, 12);

function giveTokens(
  services: Services,
  device: Omit<Session, 'refresh_digest' | 'last_active_at'>,
  refreshToken: string,
): TokenPair {
  const { store, now, accessTokenSeconds } = services;
  const session = sessionsOf(store).save(device.id, {
    ...device,
    refresh_digest: digestOf(refreshToken),
    last_active_at: now().toISOString(),
  });
  return {
    access_token: signAccessToken(services, {
      sub: session.user_id,
      sid: session.id,
      pair: pairOf(session),
      exp: Math.floor(now().getTime() / 1000) + accessTokenSeconds,
      jti: randomToken().slice(0, 8),
    }),
    refresh_token: refreshToken,
  };
}
