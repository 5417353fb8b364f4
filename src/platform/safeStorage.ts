import type { KeyValueStore, Platform } from './platform.ts';

/** The page's own storage, which the shells use too. */
export function browserStorage(): Platform['storage'] {
  return {
    local: safeStorage(() => window.localStorage),
    session: safeStorage(() => window.sessionStorage),
  };
}

/** A browser storage area that never throws: if it is blocked, there are no values and writes are ignored. */
export function safeStorage(area: () => Storage): KeyValueStore & { keys: () => string[] } {
  return {
    keys: () => {
      try {
        return Object.keys(area());
      } catch {
        return [];
      }
    },
    get: (key) => {
      try {
        return area().getItem(key);
      } catch {
        return null;
      }
    },
    set: (key, value) => {
      try {
        area().setItem(key, value);
      } catch {
        // The storage is full or blocked: the value is lost.
      }
    },
    remove: (key) => {
      try {
        area().removeItem(key);
      } catch {
        // The storage is blocked: there is nothing to remove.
      }
    },
  };
}
