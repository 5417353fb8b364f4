/*
 * Gives components the update store through a context and renders them again when its state
 * changes.
 */
import { createContext, useContext, useSyncExternalStore } from 'react';
import type { UpdateState } from './updateState.ts';
import type { UpdateStore } from './updateStore.ts';

export const UpdateContext = createContext<UpdateStore | null>(null);

/**
 * Lets the hook call `useSyncExternalStore` even without a store, as hooks must run on every
 * render. One constant keeps `subscribe` the same between renders.
 */
const nothing = { subscribe: () => () => {}, getSnapshot: () => null };

/** The update store and its state; null outside the provider. */
export function useUpdates(): { store: UpdateStore; state: UpdateState } | null {
  const store = useContext(UpdateContext);
  const { subscribe, getSnapshot } = store ?? nothing;
  const state = useSyncExternalStore<UpdateState | null>(subscribe, getSnapshot);
  return store && state && { store, state };
}
