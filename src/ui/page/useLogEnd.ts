import { useEffect, useLayoutEffect, useRef, useState } from 'react';

/** Within this many px of the end, a reader counts as being at the end. */
const nearEnd = 80;

/**
 * The end of a log in its own scrolling box; pass `log` to the box as its ref, and `onScroll`. A reader
 * at the end stays there when `content` changes or the box shrinks, until they scroll up. Omit
 * `content` while the log's last entries are not rendered. `scrolledUp` is for a button that calls
 * `toEnd`.
 */
export function useLogEnd<Log extends HTMLElement = HTMLDivElement>(content?: unknown) {
  const log = useRef<Log>(null);
  const last = useRef({ top: 0, followsEnd: true });
  const [scrolledUp, setScrolledUp] = useState(false);

  const followEnd = (follows: boolean) => {
    last.current.followsEnd = follows;
    setScrolledUp(!follows);
  };

  useLayoutEffect(() => {
    if (content !== undefined && last.current.followsEnd) scrollToEnd(log.current);
  }, [content]);

  // An on-screen keyboard or a growing text box takes its height from the log.
  useEffect(() => {
    const sizes = new ResizeObserver(() => last.current.followsEnd && scrollToEnd(log.current));
    if (log.current) sizes.observe(log.current);
    return () => sizes.disconnect();
  }, []);

  return {
    log,
    scrolledUp,
    followsEnd: () => last.current.followsEnd,
    onScroll() {
      if (!log.current) return;
      const { top, below } = positionOf(log.current);
      const moved = top - last.current.top;
      // A log that gets shorter scrolls up too: that changes nothing for who is at its end, or starts there.
      const hasMoved = moved > 0 || (moved < 0 && scrolledUp);
      if (moved < 0 && below > 1) followEnd(false);
      else if (hasMoved && below < nearEnd && content !== undefined) followEnd(true);
      last.current.top = top;
    },
    toEnd({ smooth = false } = {}) {
      followEnd(true);
      const glides = smooth && !window.matchMedia('(prefers-reduced-motion: reduce)').matches;
      scrollToEnd(log.current, glides ? 'smooth' : 'auto');
    },
    /**
     * Call it after scrolling the log to where the reader should start. They don't follow the end, even if it
     * is on view: what comes late must not move what they read.
     */
    startHere() {
      if (log.current) last.current = { top: log.current.scrollTop, followsEnd: false };
    },
  };
}

const scrollToEnd = (log: HTMLElement | null, behavior: ScrollBehavior = 'auto') =>
  log?.scrollTo({ top: log.scrollHeight, behavior });

const positionOf = ({ scrollTop, scrollHeight, clientHeight }: HTMLElement) => ({
  top: scrollTop,
  below: scrollHeight - clientHeight - scrollTop,
});
