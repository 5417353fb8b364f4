import { useLayoutEffect, useRef, useState } from 'react';
import { changedSince, unchanged } from '#/api/drafts.ts';
import type { Edit } from '#/api/newest.ts';

/**
 * A record whose every change is saved by itself. What the user has not touched follows `newest`. A
 * change that could not be saved stays on view, and goes out with the next. Unlike in a form, one that
 * was saved stays on view as well, until the record has been read again.
 */
export function useUnsavedChanges<Fields extends object>(newest: Fields) {
  const [touched, setTouched] = useState<Partial<Fields>>({});
  const draft: Fields = { ...newest, ...touched };
  // Several changes may come before the next drawing.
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
    /** Once it has been read again, what is saved follows the server as before. */
    follow: () => setTouched(unsaved.current.to),
    /** Gives `send` what the server does not have yet. */
    async save<Answered>(send: (edit: Edit<Partial<Fields>>) => Promise<Answered>) {
      const edit = unsaved.current;
      const answer = await send(edit);
      unsaved.current = changedSince(edit, unsaved.current) as Edit<Partial<Fields>>;
      return answer;
    },
  };
}
