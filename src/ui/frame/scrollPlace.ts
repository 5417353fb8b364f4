import { useEffectEvent, useLayoutEffect } from 'react';
import { useLocation, useNavigationType } from 'react-router';

/** How far each screen was scrolled, by its entry in the history. */
export type Places = Map<string, number>;

/** After Back, scrolls a screen to where the user has left it. `areaOf` finds what scrolls: the page, by default. */
export function useScrollPlace(
  places: Places,
  screen: string,
  areaOf: () => Element | null = () => document.documentElement,
): void {
  const { key } = useLocation();
  const cameBack = useNavigationType() === 'POP';
  const begin = useEffectEvent(() => {
    const area = areaOf();
    const place = places.get(key);
    // Undefined after a reload: then the browser knows it.
    return area && cameBack && place !== undefined ? returnTo(place, area) : undefined;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once per screen.
  useLayoutEffect(() => begin(), [screen]);
  const note = useEffectEvent(({ target }: Event) => {
    const area = areaOf();
    if (area && (target === area || target === document)) places.set(key, area.scrollTop);
  });
  useLayoutEffect(() => {
    window.addEventListener('scroll', note, { capture: true, passive: true });
    return () => window.removeEventListener('scroll', note, { capture: true });
  }, []);
}

/**
 * The browser restores a page's place at once, and so not in one that is still too short, since long lists are
 * drawn in several frames. That is done here as it grows, until the user does something.
 */
function returnTo(place: number, area: Element): (() => void) | undefined {
  const isThere = () => {
    area.scrollTop = place;
    return Math.abs(area.scrollTop - place) < 1;
  };
  if (isThere()) return undefined;
  const ended = new AbortController();
  const end = () => ended.abort();
  const growth = new ResizeObserver(() => isThere() && end());
  for (const part of area.children) growth.observe(part);
  ended.signal.addEventListener('abort', () => growth.disconnect());
  for (const act of ['wheel', 'pointerdown', 'keydown'])
    window.addEventListener(act, end, { capture: true, passive: true, signal: ended.signal });
  return end;
}
