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
 * The values of a form until it is submitted: `change({ amount })` updates some of them. A field that
 * the user has not changed follows `start`, and so the newest record; a function is called only once.
 *
 * `from` is the same draft without the user's changes. To update a record, send both, so that only the
 * difference is applied to the record as it is on the server by then.
 *
 * Call `forget` when the changes were saved, or the user discarded them. In `onSaved` of a write it
 * only forgets what was sent.
 *
 * With `keptAs` the changes are kept on this device until then, even if the form or its page closes.
 * This includes anything typed while a form was saving, if the form then closed.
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
    // Storage first, because the form then reads from it.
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
    /** The same for a form that then closes. It stays open if something was typed while it was saving. */
    endWith: (close: () => void) => () => {
      if (forget(savedDraft(key))) close();
    },
    /** For a form whose page closes afterwards: its fields aren't emptied while they are still visible. */
    forgetOnLeaving: () => {
      if (isOpen.current) savedWithPage.current = savedDraft(key);
      else forget(savedDraft(key));
    },
  };
}

const fields = z.record(z.string(), z.unknown());
const changesSchema = z.object({ from: fields, to: fields });

/** The form may have got other fields since, or fields of another type. */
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
