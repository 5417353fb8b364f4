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

  return oneWindowAtATime(async () => {
    if (replacedElsewhere()) return getAccessToken();
    const response = await fetch(apiUrl('/api/v1/iam/auth/token/refresh'), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ refresh_token: refreshToken }),
    });
    if (replacedElsewhere()) return getAccessToken();
    if (!response.ok) {
      if (response.status === 401 || response.status === 403) {
        // Without locks another window may have used the token first and be about to store its pair.
        if (!browserLocks()) await pause(500);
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

/** A refresh token works once, so windows that share it renew in turn where the browser has locks. */
function oneWindowAtATime<T>(renew: () => Promise<T>): Promise<T> {
  const locks = browserLocks();
  if (!locks) return renew();
  return new Promise((resolve, reject) => {
    const renewInTurn = async () => {
      const usedToken = getRefreshToken();
      await renew().then(resolve, reject);
      // The next window may be given the lock before it sees what was stored under it.
      if (getRefreshToken() !== usedToken) await pause(300);
    };
    locks.request('ostrel-token-refresh', renewInTurn).catch(reject);
  });
}

const pause = (milliseconds: number) => new Promise((goOn) => setTimeout(goOn, milliseconds));

/** Absent on a plain http address, whatever the type says. */
function browserLocks(): LockManager | undefined {
  return globalThis.navigator?.locks;
}
