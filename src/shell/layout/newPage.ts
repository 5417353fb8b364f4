import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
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

/** The keyboard goes on in the new page when the link that was pressed went away with the old one. */
export function useFocusInNewPage(main: RefObject<HTMLElement | null>): void {
  const { pathname } = useLocation();
  // After signing in, the first page too takes the place of what was pressed.
  const focusedPath = useRef(navigator.userActivation?.hasBeenActive ? '' : pathname);
  useEffect(() => {
    if (focusedPath.current === pathname) return;
    focusedPath.current = pathname;
    // The header hears of the new page a little later, and may be where the link was.
    const frame = requestAnimationFrame(() => {
      if (document.activeElement === document.body) main.current?.focus({ preventScroll: true });
    });
    return () => cancelAnimationFrame(frame);
  }, [pathname, main]);
}
