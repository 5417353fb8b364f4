import { isSame } from './isSame.ts';
import type { Edit } from './newest.ts';
import { forgetOnUserChange } from './tokens.ts';

/** The fields of a form that the user has changed: as they were just before, and as they are now. */
export type DraftChanges = Edit<Record<string, unknown>>;

export const unchanged: DraftChanges = { from: {}, to: {} };

/** Of every form that is open or was closed with changes, by its key. */
const drafts = new Map<string, DraftChanges>();
const listeners = new Set<() => void>();
forgetOnUserChange(() => drafts.clear());

/** `stored` is asked for what an earlier page may have left. */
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

/** Called when a write is pressed: what is typed while it is under way is not in what it sends. */
export function rememberDrafts(sent: unknown): void {
  if (sent instanceof Object) draftsAtPress.set(sent, new Map(drafts));
}

/** Runs what follows when that write is done, and may forget a draft. */
export function afterSaving(sent: unknown, follow: () => void): void {
  savedDrafts = (sent instanceof Object && draftsAtPress.get(sent)) || drafts;
  try {
    follow();
  } finally {
    savedDrafts = drafts;
  }
}

/** While a write says that it is done, what it has saved of this form; at any other time all of it. */
export const savedDraft = (key: string): DraftChanges => savedDrafts.get(key) ?? unchanged;

/** What is left of changes when some of them were saved. */
export function changedSince(saved: DraftChanges, now: DraftChanges): DraftChanges {
  const later = Object.entries(now.to).filter(
    ([field, value]) => !(field in saved.to) || !isSame(saved.to[field], value),
  );
  if (later.length === 0) return unchanged;
  const before = { ...now.from, ...saved.to };
  return {
    from: Object.fromEntries(later.map(([field]) => [field, before[field]])),
    to: Object.fromEntries(later),
  };
}
