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
  pending: { startedAt: string; isOwn: boolean } | null;
  /** When the reply was asked for that is being written, until its stored copy takes its place. */
  live: string | undefined;
  /** The reply that is not among the entries yet is one that nobody has asked for. */
  isScheduled: boolean;
}

/** Which entries of a conversation are rendered, and where it is scrolled to when it opens or goes on. */
export function useLogScroll(state: Log) {
  const { entries, isLoaded, growing, pending, live, isScheduled } = state;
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
  /** Until the reader scrolls, the last reply by then stays at the top, whatever else of the chat comes late. */
  const opening = useRef<{ reply: Element; top: number; height: number }>(null);
  const showReply = (shown?: Element) => {
    if (!view.current || !log.current) return;
    // A reply that has just ended is replaced by the stored one.
    const reply = shown?.isConnected ? shown : lastReplyIn(log.current);
    if (!reply) return jumpToLatest(false);
    scrollToReply(view.current, log.current, reply);
    end.startHere();
    opening.current = { reply, top: view.current.scrollTop, height: log.current.offsetHeight };
  };
  const keepReply = useEffectEvent(() => opening.current && showReply(opening.current.reply));
  useEffect(() => {
    const sizes = new ResizeObserver(() => keepReply());
    for (const box of [view.current, log.current]) if (box) sizes.observe(box);
    return () => sizes.disconnect();
  }, [view]);

  const scheduled = isScheduled ? 'on its way' : scheduledRunIn(entries);
  const lastScheduled = useRef(scheduled);
  const lastLive = useRef(live);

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
      // Readers who are elsewhere are only taken along by a message of their own, and nobody by a scheduled reply.
      const isElsewhere = offersJump || anchorId !== undefined;
      if (before && !pending?.isOwn && (isElsewhere || isScheduled)) return;
      log.current?.style.removeProperty('padding-bottom');
      jumpToLatest(false);
    } else if (!before) {
      showReply();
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
      if (at && at.height !== log.current?.offsetHeight) return showReply(at.reply);
      if (at?.top !== view.current?.scrollTop) opening.current = null;
      end.onScroll();
    },
    /** Called right before the log changes. */
    hasPlace() {
      const last = lastScheduled.current;
      lastScheduled.current = scheduled;
      // A scheduled reply takes no readers along, unless they go to its end themselves.
      if (scheduled && scheduled !== last && last !== 'on its way') end.startHere();
      // Once a reply has ended, its cards come below its words. Who follows the end stays with the words, unless the
      // next message follows.
      const hasEnded = lastLive.current !== undefined && lastLive.current !== live && !pending;
      lastLive.current = live;
      const reply = hasEnded && log.current && lastReplyIn(log.current);
      if (reply && end.followsEnd() && reply.querySelector('[data-reply-cards]')) {
        end.toEnd();
        end.startHere();
      }
      return !(opening.current || end.followsEnd());
    },
  };
}

/** The run of a follow-up that the log ends with. */
function scheduledRunIn(entries: readonly LogEntry[]): string | undefined {
  const message = entries.findLast((entry) => 'role' in entry && entry.role === 'user');
  return message && 'content' in message ? message.attachments?.scheduled_run?.id : undefined;
}

const lastReplyIn = (log: HTMLElement) => [...log.querySelectorAll('[data-reply-start]')].at(-1);

/** The reply begins at the top of the view, however short it is and also when the view shrinks. */
function scrollToReply(view: HTMLElement, log: HTMLElement, reply: Element): void {
  log.style.removeProperty('padding-bottom');
  const { top, bottom } = log.getBoundingClientRect();
  const { paddingBottom } = getComputedStyle(log);
  const start = reply.getBoundingClientRect().top - spaceAboveReply;
  const height = bottom - Number.parseFloat(paddingBottom) - start;
  log.style.paddingBottom = `max(${paddingBottom}, 100cqh - ${height}px)`;
  view.scrollTo({ top: start - top });
}
