import type { TokenPair } from '#/api/tokens.ts';
import type { Services, SignedIn } from '../family.ts';
import type { Store } from '../store.ts';
import { digestOf, randomToken, readAccessToken, signAccessToken } from './secrets.ts';
import { usersOf } from './users.ts';

/** Who sent a request with this access token; null when it signs nobody in any more. */
export function signedInBy(services: Services, accessToken: string): SignedIn | null {
  const { store } = services;
  const claims = readAccessToken(services, accessToken);
  const session = claims && sessionsOf(store).get(claims.sid);
  const user = session && usersOf(store).get(session.user_id);
  return user ? { userId: user.id, sessionId: session.id, role: user.role } : null;
}

/** One signed-in device. Its refresh token works once. */
export interface Session {
  id: string;
  user_id: string;
  refresh_digest: string;
  user_agent: string | null;
  last_active_at: string;
}

export const sessionsOf = (store: Store) => store.records<Session>('sessions', 'server');

/** The last active first. */
export const sessionsOfUser = (store: Store, userId: string): Session[] =>
  sessionsOf(store)
    .list()
    .filter((session) => session.user_id === userId)
    .sort((one, other) => other.last_active_at.localeCompare(one.last_active_at));

/** Starts a session, or goes on with one, and gives its new pair of tokens. */
export function openSession(
  services: Services,
  session: Pick<Session, 'id' | 'user_id' | 'user_agent'>,
): TokenPair {
  const { store, now, accessTokenSeconds } = services;
  const refreshToken = randomToken();
  sessionsOf(store).save(session.id, {
    ...session,
    refresh_digest: digestOf(refreshToken),
    last_active_at: now().toISOString(),
  });
  return {
    access_token: signAccessToken(services, {
      sub: session.user_id,
      sid: session.id,
      exp: Math.floor(now().getTime() / 1000) + accessTokenSeconds,
      jti: randomToken().slice(0, 8),
    }),
    refresh_token: refreshToken,
  };
}
