import { useState } from 'react';
import { anchorOf, type LogEntry } from './log.ts';

/** How many entries are rendered at first, and how many more at a time. */
const atFirst = 4;
const more = 2;

/** By the times of the first and the last entry, since events may be loaded after the messages. */
interface Range {
  from: string;
  /** Without it, the log is rendered to its end, whatever is added. */
  to?: string | undefined;
}

/**
 * The entries to render of a log that may have thousands: those around its last reply or the anchor,
 * by its place among the entries, and then more at either end.
 */
export function useRenderedEntries(
  entries: readonly LogEntry[],
  isLoaded: boolean,
  anchor: number,
) {
  const anchored = entries[anchor];
  const anchorId = anchored && anchorOf(anchored);
  const [range, setRange] = useState<Range>({ from: '' });
  const [opened, setOpened] = useState<{ isLoaded: boolean; anchorId?: string | undefined }>({
    isLoaded: false,
  });
  const between = (from: number, to: number): Range => ({
    from: from > 0 ? (entries[from]?.created_at ?? '') : '',
    to: entries[to]?.created_at,
  });

  if (opened.isLoaded !== isLoaded || opened.anchorId !== anchorId) {
    setOpened({ isLoaded, anchorId });
    const next = opened.isLoaded ? range : between(opensAt(entries), Infinity);
    const isRendered = !anchored || isWithin(anchored, next);
    const to = anchor + atFirst < entries.length ? anchor + more : Infinity;
    setRange(isRendered ? next : between(anchor - more, to));
  }

  const found = entries.findIndex((entry) => isWithin(entry, range));
  const first = found < 0 ? entries.length : found;
  const last = entries.findLastIndex((entry) => isWithin(entry, range));
  return {
    rendered: entries.slice(first, last + 1),
    hasEarlier: isLoaded && first > 0,
    reachesEnd: range.to === undefined,
    renderEarlier: () => setRange({ ...range, from: between(first - more, Infinity).from }),
    renderLater: () => setRange({ ...range, to: between(0, last + more).to }),
    renderLatest: () => setRange(between(entries.length - atFirst, Infinity)),
  };
}

const isWithin = ({ created_at }: LogEntry, { from, to }: Range) =>
  created_at >= from && (to === undefined || created_at <= to);

/** A chat opens at its last reply: what stands above that one's question can wait a frame. */
function opensAt(entries: readonly LogEntry[]): number {
  const reply = entries.findLastIndex((entry) => 'messages' in entry);
  return Math.max(entries.length - atFirst, reply - 1);
}
