import { useEffectEvent, useLayoutEffect } from 'react';
import { useLocation, useNavigationType } from 'react-router';

/** Another page starts at its top. After Back the browser finds the place where the old one was left. */
export function useTopOfNewPage(): void {
  const { pathname, hash } = useLocation();
  const cameBack = useNavigationType() === 'POP';
  const goToTop = useEffectEvent(() => {
    if (!cameBack && !hash) window.scrollTo(0, 0);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for every other page.
  useLayoutEffect(() => goToTop(), [pathname]);
}
