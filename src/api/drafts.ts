import { isSame } from './isSame.ts';
import type { Edit } from './newest.ts';
import { forgetOnUserChange } from './tokens.ts';

/** The fields of a form that the user has changed: as they were just before, and as they are now. */
export type DraftChanges = Edit<Record<string, unknown>>;

export const unchanged: DraftChanges = { from: {}, to: {} };

/** The changes of every form that is open or was closed with unsaved ones, by its key. */
const drafts = new Map<string, DraftChanges>();
const listeners = new Set<() => void>();
forgetOnUserChange(() => drafts.clear());

/** `stored` gives the changes that an earlier page load may have left. */
export function draftUnder(key: string, stored: () => DraftChanges): DraftChanges {
  const changes = drafts.get(key) ?? stored();
  if (changes !== unchanged) drafts.set(key, changes);
  return changes;
}

export function holdDraft(key: string, changes: DraftChanges): void {
  if (changes === unchanged) drafts.delete(key);
  else drafts.set(key, changes);
  for (const listener of listeners) listener();
}

export function followDrafts(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

type Drafts = ReadonlyMap<string, DraftChanges>;

const draftsAtPress = new WeakMap<object, Drafts>();
let savedDrafts: Drafts = drafts;

/** Called when a write starts: anything typed while it is pending is not part of what it sends. */
export function rememberDrafts(sent: unknown): void {
  if (sent instanceof Object) draftsAtPress.set(sent, new Map(drafts));
}

/** Runs `follow`, which may discard a draft, once that write is done. */
export function afterSaving(sent: unknown, follow: () => void): void {
  savedDrafts = (sent instanceof Object && draftsAtPress.get(sent)) || drafts;
  try {
    follow();
  } finally {
    savedDrafts = drafts;
  }
}

/** Within `afterSaving`, the changes of this form that the write has saved; at any other time all of them. */
export const savedDraft = (key: string): DraftChanges => savedDrafts.get(key) ?? unchanged;

/** The changes that remain when some of them have been saved. */
export function changedSince(saved: DraftChanges, now: DraftChanges): DraftChanges {
  const before = { ...now.from, ...saved.to };
  const later = Object.entries(now.to).filter(([field, value]) => !isSame(before[field], value));
  if (later.length === 0) return unchanged;
  return {
    from: Object.fromEntries(later.map(([field]) => [field, before[field]])),
    to: Object.fromEntries(later),
  };
}
