import type { KeyValueStore, Platform } from './platform.ts';

/** The page's own storage, which the shells use too. */
export function browserStorage(): Platform['storage'] {
  return {
    local: safeStorage(() => window.localStorage),
    session: safeStorage(() => window.sessionStorage),
  };
}

/** A browser storage area that never throws: a blocked one has no values, and what can't be written is ignored. */
export function safeStorage(area: () => Storage): KeyValueStore {
  const tryTo = <Result>(use: (storage: Storage) => Result, otherwise: Result): Result => {
    try {
      return use(area());
    } catch {
      return otherwise;
    }
  };
  return {
    get: (key) => tryTo((storage) => storage.getItem(key), null),
    set: (key, value) => tryTo((storage) => storage.setItem(key, value), undefined),
    remove: (key) => tryTo((storage) => storage.removeItem(key), undefined),
  };
}
