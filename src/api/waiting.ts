import { onlineManager, type QueryClient } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { factsOf, type Save } from './saves.ts';

/**
 * What waits for the network keeps nothing busy and no dialog open: it is safe on this device, and the next
 * press is one more.
 */

const waited = new WeakSet<Save>();

/** Whether it had to wait for the network, also if that is back by now. */
export function hasWaited(save: Save): boolean {
  if (save.state.isPaused && !onlineManager.isOnline()) waited.add(save);
  return waited.has(save);
}

/** It waits, and nothing of it was ever sent: what it came from can have it back. */
export const wasNeverSent = ({ state, meta }: Save): boolean =>
  state.isPaused && factsOf({ meta }).memory.lastSent === undefined;

/** The part of a `useSave` that tells whether it is under way. */
export interface BusySave {
  isBusy: boolean;
  lastSave?: Save | undefined;
}

/** What a button waits for: a `useSave`, several, or whatever else its component knows to be under way. */
export type Work = boolean | undefined | BusySave | readonly BusySave[];

/** Whether a button has to wait for this. */
export function useIsBusy(...work: Work[]): boolean {
  const isOnline = useIsOnline();
  const isSafe = ({ lastSave }: BusySave) => (lastSave ? hasWaited(lastSave) : !isOnline);
  return work.flat().some((one) => (typeof one === 'object' ? one.isBusy && !isSafe(one) : one));
}

const controls = 'a, button, input, select, summary, textarea, [contenteditable]';

/**
 * While a save is being sent, tells if the user needn't wait for it any more: `whenSafe` is called if it has to
 * wait for the network, `whenElsewhere` if they turn to something else on the page: press it, or type.
 */
export function whileSent(
  cache: QueryClient,
  save: Save,
  whenSafe: () => void,
  whenElsewhere: () => void,
): void {
  const saves = cache.getMutationCache();
  const listening = new AbortController();
  const check = () => {
    const isSent = save.state.status === 'pending' && saves.has(save);
    if (isSent && !hasWaited(save)) return;
    listening.abort();
    for (const stop of stops) stop();
    if (isSent) whenSafe();
  };
  const turn = ({ target }: Event) => {
    const control = target instanceof Element && target.closest(controls);
    // Who presses a busy button again is waiting for it.
    if (control && control.ariaDisabled !== 'true') whenElsewhere();
  };
  for (const type of ['click', 'input']) {
    window.addEventListener(type, turn, { capture: true, signal: listening.signal });
  }
  const stops = [onlineManager.subscribe(check), saves.subscribe(check)];
  // It may have to wait from the start. Its form takes it first.
  queueMicrotask(check);
}

/** For an action that follows a save: resolves as that does, or to true once it waits for the network. */
export function savedOrSafe(saved: Promise<boolean>): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const check = () => onlineManager.isOnline() || resolve(true);
    const stop = onlineManager.subscribe(check);
    saved.then(resolve, reject).finally(stop);
    // What can't even be sent says so first.
    setTimeout(check);
  });
}

/** Online, a paused save only waits for its turn. */
const useIsOnline = () =>
  useSyncExternalStore(onlineManager.subscribe, () => onlineManager.isOnline());
