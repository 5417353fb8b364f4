import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { useLocation } from 'react-router';
import { useLogEnd } from '#/ui/page/useLogEnd.ts';
import { anchorOf, type LogEntry, placeOfAnchor } from './log.ts';
import { useRenderedEntries } from './useRenderedEntries.ts';

/** In px, and less than the gap between two entries. */
const spaceAboveReply = 20;

interface Log {
  entries: readonly LogEntry[];
  isLoaded: boolean;
  /** Whenever it changes, a reader at the end is taken along. */
  growing: unknown;
  /** The message being answered. */
  pending: { startedAt: string; isOwn: boolean; isWritten: boolean } | null;
}

/** Which entries of a conversation are rendered, and where it is scrolled to when it opens or goes on. */
export function useLogScroll({ entries, isLoaded, growing, pending }: Log) {
  const { hash } = useLocation();
  const anchor = useMemo(() => placeOfAnchor(entries, hash), [entries, hash]);
  const anchored = entries[anchor];
  const anchorId = anchored && anchorOf(anchored);

  const range = useRenderedEntries(entries, isLoaded, anchor);
  const { reachesEnd } = range;
  const first = range.rendered[0];
  const content = useMemo(
    () => (reachesEnd ? [first, growing] : undefined),
    [reachesEnd, first, growing],
  );
  const end = useLogEnd<HTMLElement>(content);
  const view = end.log;
  const log = useRef<HTMLDivElement>(null);
  /** Until the reader scrolls, the last reply stays at the top, whatever else of the chat comes late. */
  const opening = useRef<{ top: number; height: number }>(null);
  const showLastReply = () => {
    if (!view.current || !log.current) return;
    if (!scrollToLastReply(view.current, log.current)) return jumpToLatest(false);
    end.startHere();
    opening.current = { top: view.current.scrollTop, height: log.current.offsetHeight };
  };
  const keepLastReply = useEffectEvent(() => opening.current && showLastReply());
  useEffect(() => {
    const sizes = new ResizeObserver(() => keepLastReply());
    for (const box of [view.current, log.current]) if (box) sizes.observe(box);
    return () => sizes.disconnect();
  }, [view]);

  const offersJump = end.scrolledUp || !reachesEnd;
  const jumpToLatest = (smooth: boolean) => {
    opening.current = null;
    if (!reachesEnd) range.renderLatest();
    end.toEnd({ smooth: smooth && reachesEnd });
  };

  const arrival = useRef<{ startedAt?: string | undefined; anchorId?: string | undefined }>(null);
  const arriveAt = useEffectEvent((startedAt?: string, anchorId?: string) => {
    const before = arrival.current;
    arrival.current = { startedAt, anchorId };
    if (anchorId && anchorId !== before?.anchorId) {
      opening.current = null;
      log.current?.style.removeProperty('padding-bottom');
      document.getElementById(anchorId)?.scrollIntoView({ block: 'center' });
      end.startHere();
    } else if (startedAt && startedAt !== before?.startedAt) {
      log.current?.style.removeProperty('padding-bottom');
      // Readers who are elsewhere are only taken along by a message of their own.
      const isElsewhere = offersJump || anchorId !== undefined;
      const hasNews = !before || pending?.isWritten;
      if (pending?.isOwn || (hasNews && !isElsewhere)) jumpToLatest(false);
    } else if (!before) {
      showLastReply();
    }
  });
  useLayoutEffect(() => {
    if (isLoaded) arriveAt(pending?.startedAt, anchorId);
  }, [isLoaded, pending?.startedAt, anchorId]);

  return {
    ...range,
    view,
    log,
    offersJump,
    jumpToLatest: () => jumpToLatest(true),
    onScroll() {
      const at = opening.current;
      // When the height changes, the browser scrolls too.
      if (at && at.height !== log.current?.offsetHeight) return showLastReply();
      if (at?.top !== view.current?.scrollTop) opening.current = null;
      end.onScroll();
    },
    hasPlace: () => !(opening.current || end.followsEnd()),
  };
}

/**
 * The last reply begins at the top of the view, however short it is and also when the view shrinks.
 * Returns false if there is no reply.
 */
function scrollToLastReply(view: HTMLElement, log: HTMLElement): boolean {
  const reply = [...log.querySelectorAll('[data-reply-start]')].at(-1);
  log.style.removeProperty('padding-bottom');
  if (!reply) return false;
  const { top, bottom } = log.getBoundingClientRect();
  const { paddingBottom } = getComputedStyle(log);
  const start = reply.getBoundingClientRect().top - spaceAboveReply;
  const height = bottom - Number.parseFloat(paddingBottom) - start;
  log.style.paddingBottom = `max(${paddingBottom}, 100cqh - ${height}px)`;
  view.scrollTo({ top: start - top });
  return true;
}
