import { useSyncExternalStore } from 'react';

/** Whether the window has no room for two columns. */
export function useNarrowScreen(): boolean {
  return useSyncExternalStore(
    followResize,
    () => window.innerWidth < 768,
    () => false,
  );
}

function followResize(tell: () => void): () => void {
  window.addEventListener('resize', tell);
  return () => window.removeEventListener('resize', tell);
}
