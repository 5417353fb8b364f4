import { useCallback, useLayoutEffect, useRef, useState } from 'react';

/** Within so many px of its end, a reader is at the end. */
const nearEnd = 80;

/**
 * The end of a log that scrolls by itself; give its element `log` as its ref, and `onScroll`.
 * Whenever `content` changes, a reader who was at the end is taken along; without it nobody is.
 * `scrolledUp` says that the reader has left the end, for a button that calls `toEnd`.
 */
export function useLogEnd<Log extends HTMLElement = HTMLDivElement>(content?: unknown) {
  const log = useRef<Log>(null);
  const last = useRef({ top: 0, atEnd: true });
  const [scrolledUp, setScrolledUp] = useState(false);

  useLayoutEffect(() => {
    if (content === undefined || !last.current.atEnd) return;
    log.current?.scrollTo({ top: log.current.scrollHeight });
  }, [content]);

  const onScroll = useCallback(() => {
    if (!log.current) return;
    const { scrollTop: top, scrollHeight, clientHeight } = log.current;
    const below = scrollHeight - clientHeight - top;
    // A log that gets shorter scrolls up too, but stays at its end.
    if (top < last.current.top && below > 1) setScrolledUp(true);
    else if (below < nearEnd) setScrolledUp(false);
    last.current = { top, atEnd: below < nearEnd };
  }, []);

  const toEnd = useCallback(({ smooth = false } = {}) => {
    const glides = smooth && !window.matchMedia('(prefers-reduced-motion: reduce)').matches;
    last.current.atEnd = true;
    setScrolledUp(false);
    log.current?.scrollTo({ top: log.current.scrollHeight, behavior: glides ? 'smooth' : 'auto' });
  }, []);

  return { log, onScroll, scrolledUp, toEnd };
}
