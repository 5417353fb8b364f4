/*
 * Tests how a request refused with 401 gets a new token, by running the real client calls against
 * a test server and replacing `fetch`, the locks or the stored tokens where a case needs it.
 * Letting time pass on the server makes it refuse the current token; `sendWithToken` then renews
 * through `refreshAccessToken` and sends again. Another window is imitated by writing to
 * localStorage directly, which leaves the token generation unchanged, whereas `storeTokens` in
 * this window changes it. The setup signs in before each test and then empties the list of
 * requests, so the tests see just their own.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { ConnectionLost } from './ApiError.ts';
import { getAccount, getProfile } from './iam.ts';
import { refreshAccessToken } from './tokenRenewal.ts';
import {
  clearTokens,
  forgetOnUserChange,
  getAccessToken,
  storeTokens,
  userIdOf,
} from './tokens.ts';

const renewal = 'POST /api/v1/iam/auth/token/refresh';
let server: ReturnType<typeof connectToTestServer>;

beforeEach(async () => {
  server = connectToTestServer();
  // Grants the lock at once and without exclusion, so `renew` runs with `isAlone` true.
  const request = async (_name: string, _options: LockOptions, run: () => unknown) => run();
  vi.stubGlobal('navigator', { locks: { request } });
  await signIn();
  server.requests.length = 0;
});
afterEach(() => vi.unstubAllGlobals());

/** Answers the renewal with `answer`, after calling `meanwhile`. */
function answerRenewal(answer: () => Response, meanwhile = () => {}) {
  // Keeps the `fetch` in place at this moment for other addresses. A second call in one test wraps
  // the first, and its answer wins.
  const send = fetch;
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    if (!address.endsWith('/token/refresh')) return send(address, init);
    meanwhile();
    return answer();
  });
}

test('requests rejected at the same time share one renewal and are sent again', async () => {
  const oldToken = getAccessToken() ?? '';
  const forget = vi.fn();
  const stop = forgetOnUserChange(forget);
  server.pass(61);
  const accounts = await Promise.all([getAccount(), getAccount(), getProfile()]);
  stop();

  expect(accounts.map((answer) => answer.data.name)).toEqual(['demo', 'demo', 'demo']);
  // The first refusal starts the renewal; the others join the one in flight or, if it has already
  // ended, find the new token.
  expect(server.requests.filter((request) => request === renewal)).toHaveLength(1);
  expect(getAccessToken()).not.toBe(oldToken);
  expect(userIdOf(getAccessToken())).toBe(userIdOf(oldToken));
  // A renewal does not change the user: nothing on screen may be reset.
  expect(forget).not.toHaveBeenCalled();
  // A request rejected later uses the new token without another renewal.
  expect(await refreshAccessToken(oldToken)).toBe(getAccessToken());
  expect(server.requests.filter((request) => request === renewal)).toHaveLength(1);
});

test('whose device slept just after a renewal stays signed in', async () => {
  const send = fetch;
  let hasSlept = false;
  // Time passes only after the first renewal, so that its token is refused as well. The second and
  // last round of the loop in `sendWithToken` gets one that works.
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    const answer = await send(address, init);
    if (address.endsWith('/token/refresh') && !hasSlept) {
      hasSlept = true;
      server.pass(3600);
    }
    return answer;
  });
  server.pass(61);
  expect((await getAccount()).data.name).toBe('demo');
});

// Only 401 and 403 clear the tokens. A 500 may be temporary, and a 200 with an empty access token
// is rejected as an invalid answer before anything is stored.
test.each([
  { status: 401, detail: 'Unable to renew your session', kept: false },
  { status: 500, detail: 'Unable to renew your session', kept: true },
  { status: 200, detail: 'Unable to renew your session', kept: true },
])('a renewal answered $status keeps the sign-in: $kept', async ({ status, detail, kept }) => {
  answerRenewal(() =>
    Response.json({ data: { access_token: '', refresh_token: 'x' } }, { status }),
  );
  server.pass(61);
  await expect(getAccount()).rejects.toMatchObject({ detail });
  expect(getAccessToken() !== null).toBe(kept);
});

test('a line that breaks while the session is renewed is no answer', async () => {
  // Throwing inside the async stub rejects its promise, as `fetch` does when the network fails.
  answerRenewal(() => {
    throw new TypeError('Failed to fetch');
  });
  server.pass(61);
  await expect(getAccount()).rejects.toBeInstanceOf(ConnectionLost);
});

test('a sign-in during a renewal takes precedence', async () => {
  const newer = { access_token: 'newer', refresh_token: 'newer' };
  // `storeTokens` runs while the renewal is under way, so the generation differs when the answer
  // arrives and the late pair is never stored.
  answerRenewal(
    () => Response.json({ data: { access_token: 'late', refresh_token: 'late' } }),
    () => storeTokens(newer),
  );
  server.pass(61);
  await expect(getAccount()).rejects.toThrow('The session changed while refreshing');
  expect(getAccessToken()).toBe('newer');
});

test('changes of the shared tokens by another window are kept', async () => {
  const token = getAccessToken() ?? '';
  // The access token stays the same and only the refresh token differs, which is what
  // `replacedElsewhere` compares. It is checked before the status, so this 401 does not clear the
  // tokens.
  answerRenewal(
    () => Response.json({ detail: 'used' }, { status: 401 }),
    () => {
      // The other window renewed first, so the server rejects this renewal.
      localStorage.setItem('ostrel-auth-token', token);
      localStorage.setItem('ostrel-refresh-token', 'from the other window');
    },
  );
  expect(await refreshAccessToken(token)).toBe(token);
  expect(localStorage.getItem('ostrel-refresh-token')).toBe('from the other window');

  // An emptied store also counts as replaced: null differs from the refresh token that was sent,
  // so the late pair must not sign the user in again.
  answerRenewal(
    () => Response.json({ data: { access_token: 'late', refresh_token: 'late' } }),
    () => localStorage.clear(),
  );
  expect(await refreshAccessToken(token)).toBe(null);
  expect(getAccessToken()).toBe(null);
});

test('a renewal never waits for ever, neither for an answer nor for a lock', async () => {
  // Ends the waits by hand, since every `AbortSignal.timeout` made here is replaced by a signal
  // that fires when its function in this list is called.
  const ends: (() => void)[] = [];
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => {
    const wait = new AbortController();
    ends.push(() => wait.abort(new DOMException('Too long', 'TimeoutError')));
    return wait.signal;
  });
  const never = (signal: AbortSignal | null | undefined) =>
    new Promise<never>((_, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason));
    });
  // `splice(0)` empties the list before the waits end, so a wait that starts as a result, such as
  // that of the fallback renewal, is not cut short.
  const endOfWait = async () => {
    await vi.waitFor(() => expect(ends).not.toEqual([]));
    for (const end of ends.splice(0)) end();
  };
  const token = getAccessToken() ?? '';

  const send = fetch;
  vi.stubGlobal('fetch', (_address: string, init?: RequestInit) => never(init?.signal));
  // The expectation is attached before the wait ends, so the rejection already has a handler.
  const unanswered = expect(refreshAccessToken(token)).rejects.toThrow('Too long');
  // One wait belongs to the lock and the other to the request. The lock was granted at once, so
  // only the request's signal has an effect here.
  await vi.waitFor(() => expect(ends).toHaveLength(2));
  await endOfWait();
  await unanswered;
  expect(getAccessToken()).toBe(token);

  vi.stubGlobal('fetch', send);
  // This lock is never granted. When its wait ends, `request` rejects and `renew(false)` sends the
  // renewal without it, this time to the test server.
  const request = (_name: string, { signal }: LockOptions) => never(signal);
  vi.stubGlobal('navigator', { locks: { request } });
  const renewed = refreshAccessToken(token);
  await endOfWait();
  expect(await renewed).toBe(getAccessToken());
  expect(getAccessToken()).not.toBe(token);
});

test('without locks, a rejected renewal waits for the tokens another window is about to store', async () => {
  vi.stubGlobal('navigator', {});
  // The renewal pauses 500 ms after the 401 because it holds no lock. The other window's tokens
  // arrive at 100 ms, and by 600 ms the pause is over and they are found.
  vi.useFakeTimers();
  answerRenewal(() => Response.json({ detail: 'used' }, { status: 401 }));
  const renewal = refreshAccessToken(getAccessToken() ?? '');
  await vi.advanceTimersByTimeAsync(100);
  localStorage.setItem('ostrel-auth-token', 'renewed');
  localStorage.setItem('ostrel-refresh-token', 'from the other window');
  await vi.advanceTimersByTimeAsync(500);
  vi.useRealTimers();
  expect(await renewal).toBe('renewed');
});

test('an answer that arrives after its user has signed out is dropped', async () => {
  // Not awaited yet, so the sign-out happens while the request is under way.
  const late = getProfile();
  clearTokens();
  await expect(late).rejects.toThrow('The user has changed.');
});

test('a request is never repeated as another user', async () => {
  const other = { sub: 'somebody else' };
  // The user id is read from the middle part, so this token belongs to a different user.
  const token = `x.${btoa(JSON.stringify(other))}.x`;
  const forget = vi.fn();
  const stop = forgetOnUserChange(forget);
  answerRenewal(() => Response.json({ data: { access_token: token, refresh_token: 'r' } }));
  server.pass(61);
  await expect(getAccount()).rejects.toMatchObject({ status: 401 });
  stop();
  // The renewal is not listed because `answerRenewal` answers it itself. Once the new user's token
  // is stored, the request is no longer wanted, and the first 401 stands.
  expect(server.requests).toEqual(['GET /api/v1/iam/user/me']);
  expect(forget).toHaveBeenCalledOnce();
});

test('signing out clears the user’s data everywhere and sends nothing', async () => {
  const forget = vi.fn();
  const stop = forgetOnUserChange(forget);
  const token = getAccessToken() ?? '';
  clearTokens();
  stop();
  expect(forget).toHaveBeenCalledOnce();
  // The current token is now null and differs from the refused one, so null is returned before any
  // renewal starts.
  expect(await refreshAccessToken(token)).toBe(null);
  expect(server.requests).toEqual([]);
});
