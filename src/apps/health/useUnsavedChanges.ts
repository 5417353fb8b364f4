import { useLayoutEffect, useRef, useState } from 'react';
import type { Edit } from '#/api/newest.ts';

/**
 * A record whose every change is saved by itself. What the user has not touched follows `newest`. A
 * change that could not be saved stays on view, and goes out with the next.
 */
export function useUnsavedChanges<Fields extends object>(newest: Fields) {
  const [touched, setTouched] = useState<Partial<Fields>>({});
  const draft: Fields = { ...newest, ...touched };
  // Several changes may come before the next drawing.
  const latest = useRef(draft);
  useLayoutEffect(() => {
    latest.current = draft;
  });
  const unsaved = useRef<Edit<Partial<Fields>>>({ from: {}, to: {} });
  return {
    draft,
    current: () => latest.current,
    unsaved: () => unsaved.current,
    isAnyUnsaved: () => Object.keys(unsaved.current.to).length > 0,
    change(to: Partial<Fields>) {
      const { from, to: before } = unsaved.current;
      unsaved.current = {
        from: { ...only(latest.current, to), ...from },
        to: { ...before, ...to },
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
      const changedSince = Object.entries(unsaved.current.to).filter(
        ([field, value]) => value !== edit.to[field as keyof Fields],
      );
      const to = Object.fromEntries(changedSince) as Partial<Fields>;
      unsaved.current = { from: only(edit.to, to), to };
      return answer;
    },
  };
}

/** Those of the fields that `like` has. */
function only<Fields extends object>(fields: Partial<Fields>, like: Partial<Fields>) {
  const kept = Object.entries(fields).filter(([field]) => field in like);
  return Object.fromEntries(kept) as Partial<Fields>;
}
