import { useSyncExternalStore } from 'react';
import { usePlatform } from './PlatformProvider.tsx';
import type { Platform } from './platform.ts';

type Change<State> = (change: Partial<State>) => void;

/**
 * A small store shared by all screens, with one instance per `Platform` object:
 *
 *     const useSidebar = createPlatformStore((platform, change) => ({
 *       folded: platform.storage.local.get('…') === 'true',
 *       fold: () => change({ folded: true }),
 *     }));
 *     const folded = useSidebar((sidebar) => sidebar.folded);
 *
 * A component re-renders when the value that it selects changes.
 */
export function createPlatformStore<State extends object>(
  create: (platform: Platform, change: Change<State>, current: () => State) => State,
) {
  const stores = new WeakMap<Platform, Store<State>>();
  const storeOf = (platform: Platform) => {
    const known = stores.get(platform);
    if (known) return known;
    const store = new Store<State>((change, current) => create(platform, change, current));
    stores.set(platform, store);
    return store;
  };

  return ((select = (state: State) => state) => {
    const store = storeOf(usePlatform());
    return useSyncExternalStore(store.subscribe, () => select(store.state));
  }) as StoreHook<State>;
}

interface StoreHook<State> {
  (): State;
  <Value>(select: (state: State) => Value): Value;
}

class Store<State extends object> {
  state: State;
  private readonly readers = new Set<() => void>();

  constructor(create: (change: Change<State>, current: () => State) => State) {
    this.state = create(
      (change) => {
        this.state = { ...this.state, ...change };
        for (const tell of this.readers) tell();
      },
      () => this.state,
    );
  }

  subscribe = (tell: () => void) => {
    this.readers.add(tell);
    return () => this.readers.delete(tell);
  };
}
