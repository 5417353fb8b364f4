import { ApiError, failConnection } from './ApiError.ts';
import { apiUrl } from './serverBase.ts';
import {
  clearTokens,
  getAccessToken,
  getRefreshToken,
  getTokenGeneration,
  storeTokens,
  tokenPairFrom,
} from './tokens.ts';
import { browserLocks } from './windowHolds.ts';

/**
 * Sends a request with the current token, and again with a renewed one if that is refused: twice, since the
 * device may have slept just after a renewal. `isStillWanted` tells whether it may be sent again at all.
 */
export async function sendWithToken<Answer extends { status: number }>(
  send: (token: string | null) => Promise<Answer>,
  isStillWanted: () => boolean,
): Promise<Answer> {
  let token = getAccessToken();
  let answer = await send(token);
  for (let renewals = 0; answer.status === 401 && token && renewals < 2; renewals += 1) {
    token = await refreshAccessToken(token);
    if (!token || !isStillWanted()) break;
    answer = await send(token);
  }
  return answer;
}

let refreshInFlight: { refreshToken: string; result: Promise<string | null> } | null = null;

/**
 * Returns a valid access token for a request that was rejected with `refusedToken`, or null if there
 * is none. All requests rejected with the same tokens share one renewal.
 */
export async function refreshAccessToken(refusedToken: string): Promise<string | null> {
  const current = getAccessToken();
  if (current !== refusedToken) return current;
  const refreshToken = getRefreshToken();
  if (!refreshToken) return null;
  if (refreshInFlight?.refreshToken === refreshToken) return refreshInFlight.result;

  const renewal = { refreshToken, result: postTokenRefresh(refreshToken) };
  refreshInFlight = renewal;
  try {
    return await renewal.result;
  } finally {
    if (refreshInFlight === renewal) refreshInFlight = null;
  }
}

/** Sends one renewal request. */
function postTokenRefresh(refreshToken: string): Promise<string | null> {
  const generation = getTokenGeneration();
  const replacedElsewhere = () => {
    if (generation !== getTokenGeneration())
      throw new Error('The session changed while refreshing');
    // Another window has renewed the tokens or signed out: use what it left in the shared store.
    return getRefreshToken() !== refreshToken;
  };

  return oneWindowAtATime(async (isAlone) => {
    if (replacedElsewhere()) return getAccessToken();
    const response = await fetch(apiUrl('/api/v1/iam/auth/token/refresh'), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ refresh_token: refreshToken }),
      signal: AbortSignal.timeout(longestRenewal),
    }).catch(failConnection);
    if (replacedElsewhere()) return getAccessToken();
    if (!response.ok) {
      if (response.status === 401 || response.status === 403) {
        // Another window may have used the token first and be about to store the new ones.
        if (!isAlone) await pause(500);
        if (replacedElsewhere()) return getAccessToken();
        clearTokens();
      }
      throw new ApiError(cannotRenew, response.status, cannotRenew);
    }
    const pair = tokenPairFrom((await response.json().catch(() => null))?.data);
    if (!pair?.access_token || !pair.refresh_token) {
      throw new ApiError('Invalid session response', 503, cannotRenew);
    }
    if (replacedElsewhere()) return getAccessToken();
    storeTokens(pair);
    return pair.access_token;
  });
}

const cannotRenew = 'Unable to renew your session';

/** In ms. Every window waits for the one that renews, so a missing answer must not block them for ever. */
const longestRenewal = 15_000;

/**
 * A refresh token works only once, so windows that share it take turns. If the browser has no locks, or
 * the window holding the lock is suspended, `renew` is called with `isAlone` false.
 */
function oneWindowAtATime<T>(renew: (isAlone: boolean) => Promise<T>): Promise<T> {
  const locks = browserLocks();
  if (!locks) return renew(false);
  return new Promise((resolve, reject) => {
    const renewInTurn = async () => {
      const usedToken = getRefreshToken();
      await renew(true).then(resolve, reject);
      // The next window may get the lock before it sees the tokens stored here.
      if (getRefreshToken() !== usedToken) await pause(300);
    };
    const signal = AbortSignal.timeout(longestRenewal + 2000);
    locks
      .request('ostrel-token-refresh', { signal }, renewInTurn)
      .catch(() => renew(false).then(resolve, reject));
  });
}

const pause = (milliseconds: number) => new Promise((goOn) => setTimeout(goOn, milliseconds));
