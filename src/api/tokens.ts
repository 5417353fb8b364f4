import { useMemo, useSyncExternalStore } from 'react';
import { safeStorage } from '#/platform/safeStorage.ts';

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

/** The store used in a browser, shared by all windows of this origin. */
export class LocalTokenStore implements TokenStore {
  readonly #storage = safeStorage(() => globalThis.localStorage);
  /** If the browser's storage is full or blocked, the sign-in lasts as long as the page. */
  #unstored: TokenPair | null = null;

  getToken() {
    return this.#unstored?.access_token ?? this.#storage.get(accessTokenKey);
  }
  getRefreshToken() {
    return this.#unstored?.refresh_token ?? this.#storage.get(refreshTokenKey);
  }
  setTokens(pair: TokenPair) {
    this.#unstored = null;
    this.#storage.set(accessTokenKey, pair.access_token);
    this.#storage.set(refreshTokenKey, pair.refresh_token);
    if (this.getToken() === pair.access_token && this.getRefreshToken() === pair.refresh_token)
      return;
    // The next start must not find only one of the tokens, or those of the previous user.
    this.clearToken();
    this.#unstored = pair;
  }
  clearToken() {
    this.#unstored = null;
    this.#storage.remove(accessTokenKey);
    this.#storage.remove(refreshTokenKey);
  }
}

let tokenStore: TokenStore = new LocalTokenStore();
/** Incremented with every change of store or tokens, so that a renewal started before it stores nothing. */
let tokenGeneration = 0;

const tokenListeners = new Set<() => void>();
const userDataHolders = new Set<() => void>();

export function getAccessToken(): string | null {
  return tokenStore.getToken();
}

export function getRefreshToken(): string | null {
  return tokenStore.getRefreshToken();
}

export function getTokenGeneration(): number {
  return tokenGeneration;
}

/** Stores the tokens of a sign-in or a renewal, and clears the previous user's data if the user is new. */
export function storeTokens(pair: TokenPair): void {
  const lastToken = getAccessToken();
  const isSameUser = lastToken !== null && userIdOf(lastToken) === userIdOf(pair.access_token);
  tokenStore.setTokens(pair);
  if (isSameUser) tokenGeneration += 1;
  else userChanged();
}

export function clearTokens(): void {
  tokenStore.clearToken();
  userChanged();
}

export function installTokenStore(store: TokenStore): void {
  tokenStore = store;
  userChanged();
}

/** Registers a function that clears a store's data of the signed-in user when the user changes. */
export function forgetOnUserChange(forget: () => void): () => void {
  userDataHolders.add(forget);
  return () => userDataHolders.delete(forget);
}

/**
 * Returns a function that tells whether the current user is still signed in: one user's input must never
 * be saved as another's.
 */
export function rememberUser(): () => boolean {
  const userId = userIdOf(getAccessToken());
  return () => userIdOf(getAccessToken()) === userId;
}

function userChanged(): void {
  tokenGeneration += 1;
  for (const forget of userDataHolders) forget();
  for (const tell of tokenListeners) tell();
}

/** Applies a sign-in or sign-out in another window of the same origin to this one. */
export function followOtherWindows(): () => void {
  let knownUser = userIdOf(getAccessToken());
  const stopRemembering = followTokens(() => {
    knownUser = userIdOf(getAccessToken());
  });
  const follow = (event: StorageEvent) => {
    if (event.key !== null && event.key !== accessTokenKey) return;
    if (userIdOf(getAccessToken()) !== knownUser) userChanged();
  };
  window.addEventListener('storage', follow);
  return () => {
    stopRemembering();
    window.removeEventListener('storage', follow);
  };
}

export function parseStoredTokens(text: string | null): TokenPair | null {
  try {
    return tokenPairFrom(JSON.parse(text ?? 'null'));
  } catch {
    return null;
  }
}

export function tokenPairFrom(value: Partial<TokenPair> | null | undefined): TokenPair | null {
  const { access_token, refresh_token } = value ?? {};
  if (typeof access_token !== 'string' || typeof refresh_token !== 'string') return null;
  return { access_token, refresh_token };
}

/** The signed-in user's id, which separates one user's cached data from another's. */
export function useCurrentUser(): { id: string } | null {
  const token = useSyncExternalStore(followTokens, getAccessToken);
  const id = useMemo(() => userIdOf(token), [token]);
  return id === null ? null : { id };
}

export function useIsSignedIn(): boolean {
  return useSyncExternalStore(followTokens, () => getAccessToken() !== null);
}

function followTokens(tell: () => void): () => void {
  tokenListeners.add(tell);
  return () => tokenListeners.delete(tell);
}

/** Cached, since every query needs it at every render, nearly always for the same token. */
let lastAsked: { token: string | null; userId: string | null } = { token: null, userId: null };

export function userIdOf(token: string | null): string | null {
  if (token !== lastAsked.token) lastAsked = { token, userId: subjectOf(token) };
  return lastAsked.userId;
}

function subjectOf(token: string | null): string | null {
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
