import { useEffect, useEffectEvent } from 'react';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { isDialogEntry } from './dialogEntries.ts';

/** How to close each dialog that is open on a phone, the topmost last. */
const openDialogs: (() => void)[] = [];
/** How many of them have an entry of their own in the history. */
let entries = 0;

/**
 * On a phone a dialog fills the screen, so Back closes it and not the page below. Each has an entry
 * in the browser's history, which for the router is the page's own.
 */
export function useBackClosesDialog(open: boolean, onClose: () => void): void {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!open || currentDeviceClass() !== 'mobile' || isDialogEntry()) return;
    const closeThis = () => close();
    if (!openDialogs.length) window.addEventListener('popstate', followHistory);
    window.addEventListener('popstate', skipLeftEntries);
    openDialogs.push(closeThis);
    queueMicrotask(matchHistory);
    return () => {
      openDialogs.splice(openDialogs.indexOf(closeThis), 1);
      // A dialog that takes this one's place at once takes its entry too.
      queueMicrotask(matchHistory);
    };
  }, [open]);
}

/** Waits until the history stands at the page below the dialog that was just closed. */
export async function backFromDialog(): Promise<void> {
  if (!entryOnView()) return;
  await new Promise((goOn) => window.addEventListener('popstate', goOn, { once: true }));
}

/** Which dialog's entry the history stands at, counted from 1; 0 is the page's own. */
const entryOnView = (): number => window.history.state?.openDialog ?? 0;

const markEntry = (how: 'pushState' | 'replaceState', openDialog: number) =>
  window.history[how]({ ...window.history.state, openDialog }, '');

function matchHistory(): void {
  while (entries < openDialogs.length) {
    // The page may stand on what was a dialog's entry before it was loaded again.
    if (entries === 0) markEntry('replaceState', 0);
    entries += 1;
    markEntry('pushState', entries);
  }
  if (entries > openDialogs.length) {
    // Who closed the dialog may have gone on to another page already.
    if (entryOnView() === entries) window.history.go(openDialogs.length - entries);
    entries = openDialogs.length;
  }
  if (!openDialogs.length) window.removeEventListener('popstate', followHistory);
}

/** A dialog that led to another page has left its entry behind, and Back would seem to do nothing. */
function skipLeftEntries(): void {
  if (!entries && entryOnView()) window.history.go(-entryOnView());
}

function followHistory(): void {
  if (entryOnView() >= entries) return;
  entries = entryOnView();
  for (const close of openDialogs.slice(entries)) close();
  // One that is saving stays, and gets its entry back.
  setTimeout(matchHistory);
}
