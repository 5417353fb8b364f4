/*
 * Decides when the store looks for updates: shortly after mounting, every ten minutes while the
 * page is visible, and on each return to it. A return first considers restarting with a ready
 * interface, and otherwise resumes a pending installation before checking again.
 */
import { useEffect } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { pageHasDialog, pageHasTypedText, shouldAutoApplyUpdate } from './unsavedWork.ts';
import type { UpdateStore } from './updateStore.ts';

const firstCheckAfter = 1000;
const checkEvery = 600_000;

/** Checks for updates regularly while the page is visible, and whenever it becomes visible again. */
export function useRegularChecks(store: UpdateStore, losesWork: () => boolean): void {
  const { shell } = usePlatform().info;
  useEffect(() => {
    const isVisible = () => document.visibilityState === 'visible';
    let hiddenSince = isVisible() ? null : Date.now();

    const checkIfVisible = () => {
      if (isVisible()) store.check(false);
    };
    const comeBack = async () => {
      const hiddenMs = hiddenSince === null ? 0 : Date.now() - hiddenSince;
      // Cleared only after the duration is computed, so the next absence is measured afresh.
      // Hidden from 10:00 to 10:31 gives 1,860,000 ms, which is over the half hour required.
      hiddenSince = null;
      const { build, release, busy, open } = store.getSnapshot();
      const applies = shouldAutoApplyUpdate({
        shell,
        hiddenMs,
        ready: build === 'ready' && !release && !busy,
        dialogOpen: open || pageHasDialog(document),
        hasText: pageHasTypedText(document),
        losesWork: losesWork(),
      });
      if (applies) return store.apply();
      await store.resumeInstall();
      await store.check(false);
    };
    // Keeps the earliest time if the page is reported hidden twice in a row.
    const followVisibility = () => {
      if (isVisible()) comeBack();
      else hiddenSince ??= Date.now();
    };

    const first = setTimeout(checkIfVisible, firstCheckAfter);
    const regular = setInterval(checkIfVisible, checkEvery);
    document.addEventListener('visibilitychange', followVisibility);
    return () => {
      clearTimeout(first);
      clearInterval(regular);
      document.removeEventListener('visibilitychange', followVisibility);
    };
  }, [store, losesWork, shell]);
}
