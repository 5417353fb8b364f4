import { type ReactNode, useDeferredValue } from 'react';

/** What stands further down a long page: it is drawn after the top has been shown, not with it. */
export function AFrameLater({ children }: { children: ReactNode }) {
  return useDeferredValue(true, false) && children;
}
