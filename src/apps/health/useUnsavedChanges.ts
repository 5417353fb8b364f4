import { useLayoutEffect, useRef, useState } from 'react';
import { changedSince, unchanged } from '#/api/drafts.ts';
import type { Edit } from '#/api/newest.ts';

/**
 * The draft of a record that is saved after every change. Fields that the user hasn't changed follow
 * `newest`. A change that could not be saved stays visible, and is sent with the next one. Unlike in a
 * form, a saved change stays as well, until the record has been refetched.
 */
export function useUnsavedChanges<Fields extends object>(newest: Fields) {
  const [touched, setTouched] = useState<Partial<Fields>>({});
  const draft: Fields = { ...newest, ...touched };
  // Several changes may come before the next render.
  const latest = useRef(draft);
  useLayoutEffect(() => {
    latest.current = draft;
  });
  const unsaved = useRef(unchanged as Edit<Partial<Fields>>);
  return {
    draft,
    current: () => latest.current,
    unsaved: () => unsaved.current,
    isAnyUnsaved: () => unsaved.current !== unchanged,
    change(to: Partial<Fields>) {
      const changed = Object.keys(to) as (keyof Fields)[];
      if (changed.length === 0) return;
      const before = Object.fromEntries(changed.map((field) => [field, latest.current[field]]));
      unsaved.current = {
        from: { ...before, ...unsaved.current.from },
        to: { ...unsaved.current.to, ...to },
      };
      latest.current = { ...latest.current, ...to };
      setTouched((fields) => ({ ...fields, ...to }));
    },
    /** Call it after a refetch, so that saved fields follow `newest` again. */
    follow: () => setTouched(unsaved.current.to),
    /** Calls `send` with the changes that the server doesn't have yet. */
    async save<Answered>(send: (edit: Edit<Partial<Fields>>) => Promise<Answered>) {
      const edit = unsaved.current;
      const answer = await send(edit);
      unsaved.current = changedSince(edit, unsaved.current) as Edit<Partial<Fields>>;
      return answer;
    },
  };
}
