import type { PlatformNavigation } from './platform.ts';

/**
 * Passes on the in-app paths that a shell asks to open. A path waits until there is a listener: the
 * one that starts the app comes before any screen, and another may come while the user signs in.
 */
export function createOpenPaths(
  launchPath: string | null = null,
): Pick<PlatformNavigation, 'onOpenPath'> & { open(path: string): void } {
  const listeners = new Set<(path: string) => void>();
  let waitingPath = launchPath;
  const deliver = () => {
    if (waitingPath === null || !listeners.size) return;
    const path = waitingPath;
    waitingPath = null;
    for (const listener of [...listeners]) listener(path);
  };
  return {
    open: (path) => {
      waitingPath = path;
      deliver();
    },
    onOpenPath: (listener) => {
      listeners.add(listener);
      deliver();
      return () => listeners.delete(listener);
    },
  };
}
