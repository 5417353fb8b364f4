import { useSyncExternalStore } from 'react';

/** The picker has its own breakpoint, apart from `ui/kit/useWidth.ts`: its dialog is 640 px wide. */
export const phoneWidthQuery = '(max-width: 639px)';

export function usePhoneWidth(): boolean {
  return useSyncExternalStore(followWidth, () => window.matchMedia(phoneWidthQuery).matches);
}

function followWidth(tell: () => void): () => void {
  const query = window.matchMedia(phoneWidthQuery);
  query.addEventListener('change', tell);
  return () => query.removeEventListener('change', tell);
}
