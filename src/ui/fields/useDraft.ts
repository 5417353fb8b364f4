import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import * as z from 'zod/mini';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';

/**
 * What a form holds until it is sent: `change({ amount })` replaces some of it. A field that the user
 * has not changed follows `start`, and so the newest record; a function is asked only once.
 *
 * `from` is the same draft without the user's changes. A change of a record sends both, so that only
 * what differs is put onto the record as the server has it by then.
 *
 * With `keptAs` the changes stay on this device, whatever becomes of the form and its page, until
 * `forget` is called: they were saved, or the user threw them away.
 */
export function useDraft<Draft extends object>(start: Draft | (() => Draft), keptAs?: string) {
  const { session } = usePlatform().storage;
  const user = useCurrentUser()?.id;
  const [first] = useState(start);
  const newest = typeof start === 'function' ? first : start;

  const key = keptAs && `ostrel-draft:${user ?? 'signed-out'}:${keptAs}`;
  const open = () => ({ key, ...(key ? readChanges(session, key, newest) : unchanged) });
  const [held, setHeld] = useState<{ key: string | undefined } & Changes<Draft>>(open);
  const changes = held.key === key ? held : open();
  if (changes !== held) setHeld(changes);

  // Several changes may come before the next drawing, and the form may be gone by then.
  const latest = useRef(changes);
  useLayoutEffect(() => {
    latest.current = changes;
  });
  const hold = ({ from, to }: Changes<Draft>) => {
    latest.current = { key, from, to };
    setHeld(latest.current);
  };

  const change = (part: Partial<Draft>) => {
    const { from, to } = latest.current;
    const found = Object.keys(part).map((field) => [field, newest[field as keyof Draft]]);
    hold({ from: { ...Object.fromEntries(found), ...from }, to: { ...to, ...part } });
    if (key) session.set(key, JSON.stringify(latest.current));
  };
  const forget = () => {
    const saved = JSON.stringify(latest.current.to);
    hold(unchanged);
    if (!key) return;
    const kept = readStored(session, key, storedChanges);
    if (JSON.stringify(kept?.to) === saved) session.remove(key);
    for (const tell of openForms) tell(key, saved);
  };
  const hearOfForgotten = useEffectEvent((forgotten: string, saved: string) => {
    if (forgotten === key && JSON.stringify(latest.current.to) === saved) hold(unchanged);
  });
  const isOpen = useRef(false);
  const isDone = useRef(false);
  const endForm = useEffectEvent(() => isDone.current && forget());
  useEffect(() => {
    const hear: HearOfForgotten = (forgotten, saved) => hearOfForgotten(forgotten, saved);
    openForms.add(hear);
    isOpen.current = true;
    return () => {
      isOpen.current = false;
      openForms.delete(hear);
      endForm();
    };
  }, []);
  return {
    draft: { ...newest, ...changes.to },
    from: { ...newest, ...changes.from },
    change,
    forget,
    /** For a form whose page is left by this: it is not emptied under the user's eyes before. */
    forgetOnLeaving: () => {
      if (isOpen.current) isDone.current = true;
      else forget();
    },
  };
}

type HearOfForgotten = (key: string, saved: string) => void;

/**
 * A form that was left while it saved may be open again when that is done. It must not offer the same
 * once more, and what was typed into it since stays.
 */
const openForms = new Set<HearOfForgotten>();

/** The fields that the user has changed: as they were just before, and as they are now. */
interface Changes<Draft> {
  from: Partial<Draft>;
  to: Partial<Draft>;
}

const unchanged = { from: {}, to: {} };
const fields = z.record(z.string(), z.unknown());
const storedChanges = z.object({ from: fields, to: fields });

/** A form may have other fields by now, or of another kind. */
function readChanges<Draft extends object>(store: KeyValueStore, key: string, start: Draft) {
  const { from, to } = readStored(store, key, storedChanges) ?? unchanged;
  const known = (part: Record<string, unknown>) =>
    Object.fromEntries(
      Object.entries(part).filter(([field, value]) => {
        const before = start[field as keyof Draft];
        return (
          field in start && (before == null || value === null || typeof value === typeof before)
        );
      }),
    ) as Partial<Draft>;
  return { from: known(from), to: known(to) };
}
