import { ApiError } from './ApiError.ts';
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

let refreshInFlight: { refreshToken: string; result: Promise<string | null> } | null = null;

/**
 * Gives a usable access token for a request that was refused with `refusedToken`, or null when
 * none can be had. All requests refused with the same pair share one renewal.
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

/** One renewal on the network. */
function postTokenRefresh(refreshToken: string): Promise<string | null> {
  const generation = getTokenGeneration();
  const replacedElsewhere = () => {
    if (generation !== getTokenGeneration())
      throw new Error('The session changed while refreshing');
    // Another window renewed or signed out: what it left in the shared store is what counts.
    return getRefreshToken() !== refreshToken;
  };

  return oneWindowAtATime(async (isAlone) => {
    if (replacedElsewhere()) return getAccessToken();
    const response = await fetch(apiUrl('/api/v1/iam/auth/token/refresh'), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ refresh_token: refreshToken }),
      signal: AbortSignal.timeout(longestRenewal),
    });
    if (replacedElsewhere()) return getAccessToken();
    if (!response.ok) {
      if (response.status === 401 || response.status === 403) {
        // Another window may have used the token first and be about to store its pair.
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

/** In ms. Every window waits for the one that renews, so no answer must not hold them up for ever. */
const longestRenewal = 15_000;

/**
 * A refresh token works once, so windows that share it renew in turn. Where the browser has no locks,
 * or the window whose turn it is was put to sleep, `renew` hears that it may not be alone.
 */
function oneWindowAtATime<T>(renew: (isAlone: boolean) => Promise<T>): Promise<T> {
  const locks = browserLocks();
  if (!locks) return renew(false);
  return new Promise((resolve, reject) => {
    const renewInTurn = async () => {
      const usedToken = getRefreshToken();
      await renew(true).then(resolve, reject);
      // The next window may be given the lock before it sees what was stored under it.
      if (getRefreshToken() !== usedToken) await pause(300);
    };
    const signal = AbortSignal.timeout(longestRenewal + 2000);
    locks
      .request('ostrel-token-refresh', { signal }, renewInTurn)
      .catch(() => renew(false).then(resolve, reject));
  });
}

const pause = (milliseconds: number) => new Promise((goOn) => setTimeout(goOn, milliseconds));
