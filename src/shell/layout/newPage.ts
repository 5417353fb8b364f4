import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { useLocation, useNavigationType } from 'react-router';
import { type Places, useScrollPlace } from '#/ui/frame/scrollPlace.ts';

const places: Places = new Map();

/** Scrolls a new page to its top, and one that the user comes back to where they have left it. */
export function usePlaceInPage(): void {
  const { pathname, hash, state } = useLocation();
  const cameBack = useNavigationType() === 'POP';
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once per page change.
  useLayoutEffect(() => {
    // What was begun before its record had an id is no new page when it gets its address.
    if (!cameBack && !hash && !state?.begunAs) window.scrollTo(0, 0);
  }, [pathname]);
  useScrollPlace(places, pathname);
}

/** Moves the focus to the new page if the pressed link disappeared with the old one. */
export function useFocusInNewPage(main: RefObject<HTMLElement | null>): void {
  const { pathname } = useLocation();
  // After signing in, this also applies to the first page.
  const focusedPath = useRef(navigator.userActivation?.hasBeenActive ? '' : pathname);
  useEffect(() => {
    if (focusedPath.current === pathname) return;
    focusedPath.current = pathname;
    // The header, which may contain the link, updates slightly later.
    const frame = requestAnimationFrame(() => {
      if (document.activeElement === document.body) main.current?.focus({ preventScroll: true });
    });
    return () => cancelAnimationFrame(frame);
  }, [pathname, main]);
}
