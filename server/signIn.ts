/*
 * Signs users in and up, and keeps one session record for each sign-in. Both signing in and
 * refreshing end in `openSession`, which saves the session and returns a new pair of tokens. The
 * access token names its session, and `signedInBy` looks that session up for each token it is
 * given, so removing the record ends the sign-in. The public routes work without a signed-in user;
 * the others read the sender's user and session from the request's context.
 */
import { randomUUID } from 'node:crypto';
import * as z from 'zod/mini';
import type { SignedInSession } from '#/api/iamRecords.ts';
import type { TokenPair } from '#/api/tokens.ts';
import { signUpSchema } from '#/shell/signIn/signInRules.ts';
import { sendConfirmation } from './emailAddress.ts';
import {
  type Family,
  found,
  Refusal,
  type Request,
  readBody,
  type Services,
  type SignedIn,
} from './family.ts';
import {
  digestOf,
  hashPassword,
  isPassword,
  randomToken,
  readAccessToken,
  signAccessToken,
} from './secrets.ts';
import type { Store } from './store.ts';
import {
  changeUser,
  createUser,
  requirePassword,
  senderOf,
  userByLogin,
  usersOf,
} from './users.ts';

/** Getting in and staying in: passwords, new accounts, tokens and the devices that hold them. */
export const signIn: Family = {
  name: 'iam',

  publicRoutes: (api, services) => {
    const { store } = services;
    api.get('/health', (c) => c.json({ service: 'ostrel-iam', status: 'healthy' }));

    api.post('/auth/password/sign-in', async (c) => {
      const { login, password } = await readBody(c, signInBody);
      const user = userByLogin(store, login);
      // An unknown login and a wrong password get the same answer, so it doesn't tell which
      // accounts exist.
      if (!user || !isPassword(password, user.password_hash)) {
        throw new Refusal(401, 'Invalid credentials');
      }
      // This comes after the password check, so only someone who knows the password learns that
      // the account is waiting.
      if (!user.is_approved || user.status !== 'active') {
        const message = 'This account is not approved yet';
        throw new Refusal(403, { code: 'not_approved', message });
      }
      // A new id for each sign-in, so signing in twice on one device gives two sessions.
      const session = { id: randomUUID(), user_id: user.id, user_agent: userAgent(c) };
      return c.json({ data: openSession(services, session) });
    });

    api.post('/auth/password/sign-up', async (c) => {
      const body = await readBody(c, signUpSchema);
      // Both are looked up as logins, so a new name can't equal an existing user's login, and
      // neither can a new email.
      if (userByLogin(store, body.username) || userByLogin(store, body.email)) {
        throw new Refusal(409, { code: 'taken', message: 'This name or email is taken' });
      }
      // With these rights the sign-in above answers 403 until the account is approved and active.
      // Signing up therefore returns no tokens.
      const rights = { role: 'user', is_approved: false, status: 'pending' } as const;
      sendConfirmation(services, c, createUser(services, body, rights), body.email);
      return c.body(null, 204);
    });

    api.post('/auth/token/refresh', async (c) => {
      // Only the digest of a refresh token is stored, so the token that was sent is digested
      // before the search.
      const digest = digestOf((await readBody(c, refreshBody)).refresh_token);
      const session = sessionsOf(store)
        .list()
        .find((one) => one.refresh_digest === digest);
      if (!session) throw new Refusal(401, 'This sign-in has ended');
      // The session keeps its id and user but gets a new digest. The token just used then matches
      // no session, and using it again gives 401.
      return c.json({ data: openSession(services, { ...session, user_agent: userAgent(c) }) });
    });
  },

  routes: (api, { store }) => {
    const mine = (c: Request) => sessionsOfUser(store, c.get('signedIn').userId);
    const isCurrent = (c: Request, { id }: Session) => id === c.get('signedIn').sessionId;
    const signOutOthers = (c: Request) => {
      // `mine` returns a new array, so removing sessions doesn't disturb the loop.
      for (const session of mine(c)) {
        if (!isCurrent(c, session)) sessionsOf(store).remove(session.id);
      }
    };

    api.post('/user/me/password', async (c) => {
      const { current_password, new_password } = await readBody(c, passwordBody);
      const user = senderOf(c, store);
      requirePassword(user, current_password);
      // The new password and the end of the other sessions are saved together or not at all. The
      // device that made the change stays signed in.
      store.together(() => {
        changeUser(store, user, { password_hash: hashPassword(new_password) });
        signOutOthers(c);
      });
      return c.body(null, 204);
    });

    api.get('/user/me/sessions', (c) => {
      // The fields are picked one by one so that the refresh digest and user id stay on the
      // server.
      const sessions = mine(c).map((session): SignedInSession => {
        const { id, user_agent, last_active_at } = session;
        return { id, user_agent, current: isCurrent(c, session), last_active_at };
      });
      // The current device moves to the top: true counts as 1 and false as 0. The sort is stable,
      // so the others stay in order of last activity.
      return c.json({ data: sessions.sort((one, other) => +other.current - +one.current) });
    });
    api.delete('/user/me/sessions/:id', (c) => {
      // The search covers the sender's own sessions only, so the id of another user's device
      // counts as not found. The current device can be removed too, which signs the sender out.
      const wanted = mine(c).find(({ id }) => id === c.req.param('id'));
      sessionsOf(store).remove(found(wanted, 'Device').id);
      return c.body(null, 204);
    });
    api.post('/user/me/sessions/revoke-others', (c) => {
      signOutOthers(c);
      return c.body(null, 204);
    });
  },

  // The refresh tokens behind these digests are thrown away, so the devices appear in the list but
  // can't be used to sign in.
  sample: ({ store, now }, userId) => {
    for (const [hoursAgo, userAgent] of sampleDevices) {
      const id = randomUUID();
      sessionsOf(store).save(id, {
        id,
        user_id: userId,
        user_agent: userAgent,
        refresh_digest: digestOf(randomToken()),
        last_active_at: new Date(now().getTime() - hoursAgo * 3_600_000).toISOString(),
      });
    }
  },
};

/** Who sent a request with this access token; null when it signs nobody in any more. */
export function signedInBy(services: Services, accessToken: string): SignedIn | null {
  const { store } = services;
  const claims = readAccessToken(services, accessToken);
  // A missing or unreadable link in this chain ends in null. Since the session is read from the
  // store, a removed one is refused even before its access token expires.
  const session = claims && sessionsOf(store).get(claims.sid);
  const user = session && usersOf(store).get(session.user_id);
  // The role comes from the user's record and not from the token, so a changed role counts from
  // the next request.
  return user ? { userId: user.id, sessionId: session.id, role: user.role } : null;
}

/** One signed-in device. Its refresh token works once. */
interface Session {
  id: string;
  user_id: string;
  refresh_digest: string;
  user_agent: string | null;
  last_active_at: string;
}

/**
 * Shared by all users, because a refresh has to find the session by its digest before it knows the
 * user.
 */
const sessionsOf = (store: Store) => store.records<Session>('sessions', 'server');

/** The last active first. */
const sessionsOfUser = (store: Store, userId: string): Session[] =>
  sessionsOf(store)
    .list()
    .filter((session) => session.user_id === userId)
    .sort((one, other) => other.last_active_at.localeCompare(one.last_active_at));

/** Starts a session, or goes on with one, and gives its new pair of tokens. */
function openSession(
  services: Services,
  session: Pick<Session, 'id' | 'user_id' | 'user_agent'>,
): TokenPair {
  const { store, now, accessTokenSeconds } = services;
  const refreshToken = randomToken();
  // Saving under the same id overwrites the session. The spread comes first, so when a whole
  // session is passed in, its old digest and time are replaced.
  sessionsOf(store).save(session.id, {
    ...session,
    refresh_digest: digestOf(refreshToken),
    last_active_at: now().toISOString(),
  });
  // The expiry is in whole seconds: at 1,000,500 ms and with 900 seconds to live it is 1000 + 900
  // = 1900. The random `jti` makes tokens signed within the same second differ.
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

const userAgent = (c: Request) => c.req.header('User-Agent') ?? null;

const signInBody = z.object({ login: z.string(), password: z.string() });
const refreshBody = z.object({ refresh_token: z.string() });
/**
 * Only the new password has to meet the sign-up rules. The current one may be any string, so a
 * password that doesn't meet them can still be replaced.
 */
const passwordBody = z.object({
  current_password: z.string(),
  new_password: signUpSchema.shape.password,
});

/**
 * The hours are subtracted from the server's clock when the sample is written, so 76 means 3 days
 * and 4 hours earlier.
 */
const sampleDevices: [hoursAgo: number, userAgent: string][] = [
  [
    5,
    'Mozilla/5.0 (Linux; Android 16; Pixel 9 Build/BP2A; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/143.0.7499.52 Mobile Safari/537.36 OstrelAndroid/1.4.0',
  ],
  [76, 'Mozilla/5.0 (Windows NT 10.0; Win64; x64; rv:147.0) Gecko/20100101 Firefox/147.0'],
];
