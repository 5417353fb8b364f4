import { type MouseEvent, useLayoutEffect, useRef } from 'react';
import { useLocation } from 'react-router';

/** Where the reader was when they opened an entry. */
let place: { locationKey: string; group: string; path: string; top: number } | undefined;

/** Weeks out of view are not laid out: on the way back each takes the room that it had. */
const weeks = new Map<string, { height: number; wasOnView: boolean }>();
export const weekAsLeft = (week: string) => weeks.get(week);

/**
 * Brings a reader who comes back through the history to the entry they opened, with the focus on it.
 * Spread `holder` on what holds the links; each names its group as `data-group`.
 */
export function useFeedScrollMemory() {
  const ref = useRef<HTMLDivElement>(null);
  const locationKey = useLocation().key;
  // What this feed itself remembers is for its next visit.
  const found = useRef(place);

  useLayoutEffect(() => {
    if (!place || place !== found.current || place.locationKey !== locationKey) return;
    const link = ref.current?.querySelector<HTMLElement>(
      `a[data-group="${place.group}"][href="${CSS.escape(place.path)}"]`,
    );
    if (!link) return;
    link.focus({ preventScroll: true });
    // By the link's place in the window, which stays right when something above it has changed.
    window.scrollBy(0, link.getBoundingClientRect().top - place.top);
    place = undefined;
  });

  const onClickCapture = (event: MouseEvent<HTMLElement>) => {
    if (event.button !== 0 || event.ctrlKey || event.metaKey || event.altKey || event.shiftKey)
      return;
    const link = event.target instanceof Element && event.target.closest('a[data-group]');
    if (!link) return;
    place = {
      locationKey,
      group: link.getAttribute('data-group') ?? '',
      path: link.getAttribute('href') ?? '',
      top: link.getBoundingClientRect().top,
    };
    weeks.clear();
    for (const week of event.currentTarget.querySelectorAll<HTMLElement>('[data-week]')) {
      const { top, bottom, height } = week.getBoundingClientRect();
      const wasOnView = week.contains(link) || (bottom > 0 && top < innerHeight);
      weeks.set(week.dataset.week ?? '', { height, wasOnView });
    }
  };
  return {
    isReturning: found.current?.locationKey === locationKey,
    holder: { ref, onClickCapture },
  };
}
