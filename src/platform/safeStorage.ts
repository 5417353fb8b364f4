import type { KeyValueStore, Platform } from './platform.ts';

/** What the page itself can keep, also inside the shells. */
export function browserStorage(): Platform['storage'] {
  return {
    local: safeStorage(() => window.localStorage),
    session: safeStorage(() => window.sessionStorage),
  };
}

/** A browser storage area that never fails: blocked storage reads as null and ignores writes. */
export function safeStorage(area: () => Storage): KeyValueStore {
  return {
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
        // Full or blocked: the value is not remembered.
      }
    },
    remove: (key) => {
      try {
        area().removeItem(key);
      } catch {
        // Blocked storage holds nothing to remove.
      }
    },
  };
}
