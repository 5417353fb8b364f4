import { useSyncExternalStore } from 'react';
import { ApiError } from './ApiError.ts';
import { apiUrl } from './serverBase.ts';

export interface TokenPair {
  access_token: string;
  refresh_token: string;
}

export interface TokenStore {
  getToken(): string | null;
  getRefreshToken(): string | null;
  setTokens(pair: TokenPair): void;
  clearToken(): void;
}

const accessTokenKey = 'ostrel-auth-token';
const refreshTokenKey = 'ostrel-refresh-token';

/** The web's store: every window of this origin shares it. */
export class LocalTokenStore implements TokenStore {
  getToken() {
    return storage()?.getItem(accessTokenKey) ?? null;
  }
  getRefreshToken() {
    return storage()?.getItem(refreshTokenKey) ?? null;
  }
  setTokens(pair: TokenPair) {
    storage()?.setItem(accessTokenKey, pair.access_token);
    storage()?.setItem(refreshTokenKey, pair.refresh_token);
  }
  clearToken() {
    storage()?.removeItem(accessTokenKey);
    storage()?.removeItem(refreshTokenKey);
  }
}

let tokenStore: TokenStore = new LocalTokenStore();
/** Moves with every change of store or tokens, so that a renewal that began before it stores nothing. */
let tokenGeneration = 0;
let refreshInFlight: { refreshToken: string; result: Promise<string | null> } | null = null;

const tokenListeners = new Set<() => void>();
const userDataHolders = new Set<() => void>();

export function getAccessToken(): string | null {
  return tokenStore.getToken();
}

/** Keeps the pair of a sign-in. What the last user left behind is forgotten. */
export function storeTokens(pair: TokenPair): void {
  tokenStore.setTokens(pair);
  userChanged();
}

export function clearTokens(): void {
  tokenStore.clearToken();
  userChanged();
}

export function installTokenStore(store: TokenStore): void {
  tokenStore = store;
  userChanged();
}

/**
 * Registers how to forget what a store holds of the signed-in user. It runs whenever the tokens
 * are cleared or another sign-in stores its own.
 */
export function forgetOnUserChange(forget: () => void): () => void {
  userDataHolders.add(forget);
  return () => userDataHolders.delete(forget);
}

function userChanged(): void {
  tokenGeneration += 1;
  for (const forget of userDataHolders) forget();
  for (const tell of tokenListeners) tell();
}

/** Follows a sign-in or sign-out in another window of the same origin. */
export function followOtherWindows(): () => void {
  let knownUser = userIdOf(getAccessToken());
  const remember = () => {
    knownUser = userIdOf(getAccessToken());
  };
  const follow = (event: StorageEvent) => {
    if (event.key !== null && event.key !== accessTokenKey) return;
    if (userIdOf(getAccessToken()) !== knownUser) userChanged();
  };
  tokenListeners.add(remember);
  window.addEventListener('storage', follow);
  return () => {
    tokenListeners.delete(remember);
    window.removeEventListener('storage', follow);
  };
}

/**
 * Gives a usable access token for a request that was refused with `refusedToken`, or null when
 * none can be had. All requests refused with the same pair share one renewal.
 */
export async function refreshAccessToken(refusedToken: string): Promise<string | null> {
  const current = getAccessToken();
  if (current !== refusedToken) return current;
  const refreshToken = tokenStore.getRefreshToken();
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

/** One renewal on the network; gives the new access token. */
export function postTokenRefresh(refreshToken: string): Promise<string | null> {
  const generation = tokenGeneration;
  const replacedElsewhere = () => {
    if (generation !== tokenGeneration) throw new Error('The session changed while refreshing');
    // Another window renewed or signed out: what it left in the shared store is what counts.
    return tokenStore.getRefreshToken() !== refreshToken;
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
    tokenStore.setTokens(pair);
    tokenGeneration += 1;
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
      const usedToken = tokenStore.getRefreshToken();
      await renew().then(resolve, reject);
      // The next window may be given the lock before it sees what was stored under it.
      if (tokenStore.getRefreshToken() !== usedToken) await pause(300);
    };
    locks.request('ostrel-token-refresh', renewInTurn).catch(reject);
  });
}

const pause = (milliseconds: number) => new Promise((goOn) => setTimeout(goOn, milliseconds));

/** Absent on a plain http address, whatever the type says. */
function browserLocks(): LockManager | undefined {
  return globalThis.navigator?.locks;
}

export function parseStoredTokens(text: string | null): TokenPair | null {
  try {
    return tokenPairFrom(JSON.parse(text ?? 'null'));
  } catch {
    return null;
  }
}

function tokenPairFrom(value: Partial<TokenPair> | null | undefined): TokenPair | null {
  const { access_token, refresh_token } = value ?? {};
  if (typeof access_token !== 'string' || typeof refresh_token !== 'string') return null;
  return { access_token, refresh_token };
}

/** The signed-in user's id: what keeps one user's cached data apart from another's. */
export function useCurrentUser(): { id: string } | null {
  const id = useSyncExternalStore(followTokens, () => userIdOf(getAccessToken()));
  return id === null ? null : { id };
}

export function useIsSignedIn(): boolean {
  return useSyncExternalStore(followTokens, () => getAccessToken() !== null);
}

function followTokens(tell: () => void): () => void {
  tokenListeners.add(tell);
  return () => tokenListeners.delete(tell);
}

export function userIdOf(token: string | null): string | null {
  const payload = token ? decodeTokenPayload(token) : null;
  const hasSubject = typeof payload === 'object' && payload !== null && 'sub' in payload;
  return hasSubject && typeof payload.sub === 'string' ? payload.sub : null;
}

export function decodeTokenPayload(token: string): unknown {
  const parts = token.split('.');
  if (parts.length !== 3) return null;
  try {
    const text = atob((parts[1] ?? '').replaceAll('-', '+').replaceAll('_', '/'));
    return JSON.parse(new TextDecoder().decode(Uint8Array.from(text, (c) => c.charCodeAt(0))));
  } catch {
    return null;
  }
}

function storage(): Storage | null {
  try {
    return globalThis.localStorage ?? null;
  } catch {
    return null;
  }
}
