import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react';
import * as z from 'zod/mini';
import {
  changedSince,
  type DraftChanges,
  draftUnder,
  followDrafts,
  holdDraft,
  savedDraft,
  unchanged,
} from '#/api/drafts.ts';
import type { Edit } from '#/api/newest.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { randomId } from '#/platform/randomId.ts';
import { readStored } from '#/platform/readStored.ts';

/**
 * What a form holds until it is sent: `change({ amount })` replaces some of it. A field that the user
 * has not changed follows `start`, and so the newest record; a function is asked only once.
 *
 * `from` is the same draft without the user's changes. A change of a record sends both, so that only
 * what differs is put onto the record as the server has it by then.
 *
 * `forget` is called when the changes were saved, or the user threw them away. In `onSaved` of a write
 * it forgets only what was sent.
 *
 * With `keptAs` the changes stay on this device until then, whatever becomes of the form and its page:
 * also what was typed while a form saved that then closed.
 */
export function useDraft<Draft extends object>(start: Draft | (() => Draft), keptAs?: string) {
  const { session } = usePlatform().storage;
  const user = useCurrentUser()?.id;
  const [first] = useState(start);
  const newest = typeof start === 'function' ? first : start;

  const [ownKey] = useState(randomId);
  const key = keptAs ? `ostrel-draft:${user ?? 'signed-out'}:${keptAs}` : ownKey;
  const read = () =>
    draftUnder(key, () => (keptAs ? storedChanges(session, key, newest) : unchanged));
  const changes = useSyncExternalStore(followDrafts, read) as Edit<Partial<Draft>>;

  const isOpen = useRef(false);
  const hold = (changed: DraftChanges) => {
    // First, as the form then asks there what it holds.
    if (keptAs && changed === unchanged) session.remove(key);
    else if (keptAs) session.set(key, JSON.stringify(changed));
    holdDraft(key, changed);
  };
  const change = (part: Partial<Draft>) => {
    const { from, to } = read();
    const found = Object.keys(part).map((field) => [field, newest[field as keyof Draft]]);
    hold({ from: { ...Object.fromEntries(found), ...from }, to: { ...to, ...part } });
  };
  const forget = (saved: DraftChanges) => {
    const since = changedSince(saved, read());
    hold(since);
    return isOpen.current && since === unchanged;
  };

  const savedWithPage = useRef<DraftChanges>(undefined);
  const endForm = useEffectEvent(() => {
    if (savedWithPage.current) forget(savedWithPage.current);
    holdDraft(ownKey, unchanged);
  });
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
      endForm();
    };
  }, []);
  return {
    draft: { ...newest, ...changes.to },
    from: { ...newest, ...changes.from },
    change,
    forget: () => void forget(savedDraft(key)),
    /** The same for a form that closes then. It stays open if something was typed while it saved. */
    endWith: (close: () => void) => () => {
      if (forget(savedDraft(key))) close();
    },
    /** For a form whose page is left by this: it is not emptied under the user's eyes before. */
    forgetOnLeaving: () => {
      if (isOpen.current) savedWithPage.current = savedDraft(key);
      else forget(savedDraft(key));
    },
  };
}

const fields = z.record(z.string(), z.unknown());
const changesSchema = z.object({ from: fields, to: fields });

/** A form may have other fields by now, or of another kind. */
function storedChanges(store: KeyValueStore, key: string, start: object): DraftChanges {
  const { from, to } = readStored(store, key, changesSchema) ?? unchanged;
  const known = (part: Record<string, unknown>) =>
    Object.fromEntries(
      Object.entries(part).filter(([field, value]) => {
        const before = start[field as keyof typeof start];
        return (
          field in start && (before == null || value === null || typeof value === typeof before)
        );
      }),
    );
  const changed = known(to);
  return Object.keys(changed).length > 0 ? { from: known(from), to: changed } : unchanged;
}
