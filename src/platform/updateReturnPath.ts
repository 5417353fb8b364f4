import * as z from 'zod/mini';
import { isInAppPath } from './addresses.ts';
import type { KeyValueStore, Platform } from './platform.ts';
import { readStored } from './readStored.ts';

/** The page that the user was on when an interface update reloaded the app. */
const returnPathKey = 'ostrel-update-return';
const returnPathLifetime = 900_000;
const returnPathSchema = z.object({ path: z.string(), at: z.number() });

export function saveUpdateReturnPath(store: KeyValueStore, path: string, now = Date.now()): void {
  if (isInAppPath(path)) store.set(returnPathKey, JSON.stringify({ path, at: now }));
}

export function clearUpdateReturnPath(store: KeyValueStore): void {
  store.remove(returnPathKey);
}

/** Returns the saved path once, and only within 15 minutes. */
export function takeUpdateReturnPath(store: KeyValueStore, now = Date.now()): string | null {
  const saved = readStored(store, returnPathKey, returnPathSchema);
  store.remove(returnPathKey);
  const fresh = saved && saved.at <= now && now - saved.at < returnPathLifetime;
  return fresh && isInAppPath(saved.path) ? saved.path : null;
}

export function refreshUpdateReturnPath(store: KeyValueStore, path: string): void {
  if (store.get(returnPathKey) !== null) saveUpdateReturnPath(store, path);
}

/** Opens the page that the user was on before an update, or the one that the shell asks to open. */
export function restoreUpdateReturnPath(platform: Platform): void {
  let path = takeUpdateReturnPath(platform.storage.local);
  // A shell that was started with a path passes it to the first listener at once.
  const stopListening = platform.navigation.onOpenPath((opened) => {
    if (isInAppPath(opened)) path = opened;
  });
  stopListening();
  if (path) window.history.replaceState(window.history.state, '', path);
}
