import { useSyncExternalStore } from 'react';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { getWatchReader } from './WatchReader.ts';

/** The reader and its state. It is `enabled` only on a phone, while a user is signed in. */
export function useWatchReader() {
  const platform = usePlatform();
  const userId = useCurrentUser()?.id ?? '';
  const store = getWatchReader(platform, userId);
  const state = useSyncExternalStore(store.subscribe, store.snapshot);
  return { store, state, enabled: userId !== '' && platform.healthData !== null };
}
