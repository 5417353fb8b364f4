import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useLocation } from 'react-router';
import { useLogEnd } from '#/ui/page/useLogEnd.ts';
import { anchorOf, type LogEntry, placeOfAnchor } from './log.ts';

/** How many entries are drawn at first, and how many more at a time. */
const atFirst = 4;
const more = 2;
/** In px, and less than the gap between two entries. */
const airAboveReply = 20;

interface Log {
  entries: readonly LogEntry[];
  isLoaded: boolean;
  /** Whenever it changes, a reader at the end is taken along. */
  growing: unknown;
  /** Of the message being answered. */
  pending: { startedAt: string; isWritten: boolean } | null;
}

/**
 * Where a conversation stands in its view, and which of its entries are drawn: those around the last
 * reply or the address's anchor, and more as the reader comes near them.
 */
export function useLogScroll({ entries, isLoaded, growing, pending }: Log) {
  const { hash } = useLocation();
  const anchor = useMemo(() => placeOfAnchor(entries, hash), [entries, hash]);
  const [drawn, setDrawn] = useDrawnRange(entries, isLoaded, anchor);
  const reachesEnd = drawn.to >= entries.length;
  const [followsEnd, setFollowsEnd] = useState(reachesEnd);
  const {
    log: view,
    onScroll,
    scrolledUp,
    toEnd,
  } = useLogEnd<HTMLElement>(reachesEnd && followsEnd ? growing : undefined);
  // Who stood at the end of what was drawn is not at the conversation's: measure first.
  useLayoutEffect(() => {
    if (reachesEnd === followsEnd) return;
    onScroll();
    setFollowsEnd(reachesEnd);
  }, [reachesEnd, followsEnd, onScroll]);
  const log = useRef<HTMLDivElement>(null);
  const keepsFromEnd = useRef<number>(undefined);

  /** Who has gone to the end, or written on, is not pulled back to this anchor by the reply. */
  const leftAnchor = useRef<string>(undefined);

  /** How far a glide to the end has come. Entries added above it would bring it to a halt. */
  const glidesAt = useRef<number>(undefined);

  const jumpToLatest = (smooth: boolean) => {
    leftAnchor.current = hash;
    if (!reachesEnd) flushSync(() => setDrawn(latest(entries.length)));
    toEnd({ smooth: smooth && reachesEnd });
    glidesAt.current = view.current?.scrollTop;
  };

  // Not every browser holds the reader's place when entries are added above it.
  useLayoutEffect(() => {
    if (view.current && keepsFromEnd.current !== undefined) {
      view.current.scrollTop = view.current.scrollHeight - keepsFromEnd.current;
    }
    keepsFromEnd.current = undefined;
  });

  useLayoutEffect(() => {
    if (!isLoaded || !view.current || !log.current) return;
    showLastReply(view.current, log.current);
    onScroll();
  }, [isLoaded, view, onScroll]);

  const greetPending = useEffectEvent(() => {
    log.current?.style.removeProperty('padding-bottom');
    if (!pending?.isWritten) return;
    if (reachesEnd) jumpToLatest(false);
    else queueMicrotask(() => jumpToLatest(false));
  });
  useLayoutEffect(() => {
    if (isLoaded && pending?.startedAt) greetPending();
  }, [isLoaded, pending?.startedAt]);

  const anchored = entries[anchor];
  const anchorId = anchored && anchorOf(anchored);
  // biome-ignore lint/correctness/useExhaustiveDependencies: further entries may have moved it.
  useLayoutEffect(() => {
    if (!anchorId || leftAnchor.current === hash) return;
    log.current?.style.removeProperty('padding-bottom');
    document.getElementById(anchorId)?.scrollIntoView({ block: 'center' });
    onScroll();
  }, [anchorId, hash, entries.length, onScroll]);

  const drawNear = () => {
    if (!view.current || !isLoaded) return;
    const { scrollTop, scrollHeight, clientHeight } = view.current;
    const isAtEnd = scrollHeight - scrollTop - clientHeight < 2;
    const glides = !isAtEnd && scrollTop >= (glidesAt.current ?? Infinity);
    glidesAt.current = glides ? scrollTop : undefined;
    if (glides) return;
    if (drawn.from > 0 && scrollTop < 2 * clientHeight) {
      keepsFromEnd.current = scrollHeight - scrollTop;
      flushSync(() => setDrawn({ ...drawn, from: Math.max(0, drawn.from - more) }));
    } else if (!reachesEnd && scrollHeight - scrollTop < 3 * clientHeight) {
      setDrawn({ ...drawn, to: drawn.to + more < entries.length ? drawn.to + more : Infinity });
    }
  };
  const drawNearNow = useEffectEvent(drawNear);
  // A few entries a frame, until there are enough; a scroll may call for more.
  // biome-ignore lint/correctness/useExhaustiveDependencies: again after each that was drawn.
  useLayoutEffect(() => {
    const element = view.current;
    let frame = 0;
    const ask = () => {
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        drawNearNow();
      });
    };
    // The frame that shows the entries just drawn has enough to do, also when they were scrolled to.
    frame = requestAnimationFrame(() => {
      frame = 0;
      ask();
    });
    element?.addEventListener('scroll', ask);
    return () => {
      cancelAnimationFrame(frame);
      element?.removeEventListener('scroll', ask);
    };
  }, [drawn]);

  const reading = useRef<ReturnType<typeof readingIn>>(undefined);
  useLayoutEffect(() => {
    if (!view.current) return;
    keepReading(view.current, reading.current);
    reading.current = readingIn(view.current);
  });

  useEffect(() => (view.current ? keepEndInView(view.current) : undefined), [view]);

  return {
    view,
    log,
    drawn,
    reachesEnd,
    offersJump: scrolledUp || !reachesEnd,
    jumpToLatest: () => jumpToLatest(true),
    onScroll() {
      onScroll();
      reading.current = view.current ? readingIn(view.current) : undefined;
    },
  };
}

const latest = (count: number) => ({ from: Math.max(0, count - atFirst), to: Infinity });

/** A chat opens at its last reply: what stands above that one's question can wait a frame. */
function opening(entries: readonly LogEntry[]) {
  const { from, to } = latest(entries.length);
  const reply = entries.findLastIndex((entry) => 'messages' in entry);
  return { from: from && Math.max(from, reply - 1), to };
}

function useDrawnRange(entries: readonly LogEntry[], isLoaded: boolean, anchor: number) {
  const count = entries.length;
  const [drawn, setDrawn] = useState(() => opening(entries));
  const [seen, setSeen] = useState({ isLoaded, anchor: -1 });
  if (seen.isLoaded !== isLoaded || seen.anchor !== anchor) {
    setSeen({ isLoaded, anchor });
    const range = seen.isLoaded ? drawn : opening(entries);
    const isDrawn = anchor < 0 || (anchor >= range.from && anchor < range.to);
    const to = anchor + atFirst < count ? anchor + more : Infinity;
    setDrawn(isDrawn ? range : { from: Math.max(0, anchor - more), to });
  }
  return [drawn, setDrawn] as const;
}

/** The last reply begins at the top of the view, however short it is. */
function showLastReply(view: HTMLElement, log: HTMLElement): void {
  const reply = [...log.querySelectorAll('[data-reply-start]')].at(-1);
  log.style.removeProperty('padding-bottom');
  if (!reply) return void view.scrollTo({ top: view.scrollHeight });
  const { top, bottom } = log.getBoundingClientRect();
  const { paddingBottom } = getComputedStyle(log);
  const start = reply.getBoundingClientRect().top - airAboveReply;
  const missing = Math.max(0, view.clientHeight - (bottom - start));
  log.style.paddingBottom = `${Number.parseFloat(paddingBottom) + missing}px`;
  view.scrollTo({ top: start - top });
}

const textsIn = (view: HTMLElement) => [...view.querySelectorAll('[data-reply-text]')];
const topOf = (text: Element) => text.getBoundingClientRect().top;

/** Where the reader of a text that is still arriving stands. */
function readingIn(view: HTMLElement) {
  const texts = textsIn(view);
  const live = texts.at(-1);
  if (!live || live.closest('article')) return undefined;
  const { scrollTop, scrollHeight, clientHeight } = view;
  const isAtEnd = scrollHeight - scrollTop - clientHeight < 80;
  return { texts, live, top: topOf(live), isAtEnd };
}

/** A finished reply folds the work above its text: who reads there stays at the same words. */
function keepReading(view: HTMLElement, before: ReturnType<typeof readingIn>): void {
  if (!before || before.live.isConnected || before.isAtEnd) return;
  const stored = textsIn(view).at(-1);
  const wasInView = before.top < view.getBoundingClientRect().bottom;
  if (!stored || before.texts.includes(stored) || !wasInView) return;
  view.scrollTo({ top: view.scrollTop + topOf(stored) - before.top });
}

/** A keyboard or a growing composer takes room from the view: its end stays where it can be read. */
function keepEndInView(view: HTMLElement): () => void {
  let height = view.clientHeight;
  const sizes = new ResizeObserver(() => {
    const wasAtEnd = view.scrollHeight - view.scrollTop - height < 80;
    const isPadded = view.querySelector<HTMLElement>('[role=log]')?.style.paddingBottom;
    if (wasAtEnd && !isPadded && view.clientHeight < height)
      view.scrollTo({ top: view.scrollHeight });
    height = view.clientHeight;
  });
  sizes.observe(view);
  return () => sizes.disconnect();
}
