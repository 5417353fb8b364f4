import { useEffect, useEffectEvent, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import * as z from 'zod/mini';
import { forgetFailedSave, reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser, useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';
import { createAutosave, type Unsaved } from './autosave.ts';

export interface UseAutosaveOptions<Draft, Id> {
  /** The id of the edited record. When it changes, the old draft is saved and editing starts afresh. */
  record: Id;
  /** What is edited, in the user's words: "the notes". */
  what: string;
  /** The server's value. */
  value: Draft;
  /**
   * Saves to the given record, which may no longer be on screen; rejects if that fails. `from` is the
   * server's value when the changes began.
   */
  save: (draft: Draft, record: Id, from: Draft) => Promise<unknown>;
  /** The pause after a change, in ms. */
  delay?: number;
  /** The text to copy from the shell's error message, if the draft isn't a string. */
  textOf?: (draft: Draft) => string;
  /** Identifies the draft on this device, if `what` or the record's id may change with a reload. */
  keptAs?: string | undefined;
}

/**
 * A text that saves itself after a pause, on blur, when the page is hidden and when its screen closes;
 * the shell shows a later failure. Until it is saved, it is kept on this device and restored after a
 * reload. Await `flush` before anything that needs the text on the server.
 */
export function useAutosave<Draft, Id extends string | number>(
  options: UseAutosaveOptions<Draft, Id>,
) {
  const { record, value, delay = 800 } = options;
  const { session } = usePlatform().storage;
  const user = useCurrentUser()?.id;
  const [last, setLast] = useState(() => startEditing(options, session, user));
  const editing = last.record === record ? last : startEditing(options, session, user);
  if (editing !== last) setLast(editing);
  const { autosave, latest } = editing;

  useLayoutEffect(() => {
    latest.options = options;
  });
  const receive = useEffectEvent(() => autosave.receive(value, latest.hasFocus));
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a different value matters
  useLayoutEffect(() => receive(), [JSON.stringify(value)]);

  useEffect(() => {
    const whenHidden = () => {
      if (document.visibilityState === 'hidden') editing.autosave.flush();
    };
    document.addEventListener('visibilitychange', whenHidden);
    // Sends at once what an earlier page left unsaved.
    editing.autosave.flush();
    return () => {
      document.removeEventListener('visibilitychange', whenHidden);
      editing.leave();
    };
  }, [editing]);

  return {
    ...useSyncExternalStore(autosave.follow, autosave.state),
    update: (draft: Draft) => autosave.update(draft, delay),
    flush: autosave.flush,
    retry: autosave.retry,
    /** For the text box: while it has the focus, no response replaces its text. */
    handlers: {
      onFocus: () => {
        latest.hasFocus = true;
      },
      onBlur: () => {
        latest.hasFocus = false;
        autosave.flush();
      },
    },
  };
}

const keptSchema = z.object({
  draft: z.unknown(),
  from: z.unknown(),
  sent: z.optional(z.unknown()),
  conflict: z.optional(z.object({ message: z.string(), texts: z.string() })),
});

function startEditing<Draft, Id>(
  options: UseAutosaveOptions<Draft, Id>,
  store: KeyValueStore,
  user: string | undefined,
) {
  const { record, what, value } = options;
  const key = `${what} ${record}`;
  const isSameUser = rememberUser();
  const latest = { options, hasFocus: false };
  // Computed on each use: the record may have another name by the time the page reloads.
  const keptAs = () => {
    const { what, record, keptAs = `${what} ${record}` } = latest.options;
    return `ostrel-autosave:${user ?? 'signed-out'}:${keptAs}`;
  };
  let name = keptAs();
  const kept = readStored(store, name, keptSchema) as Unsaved<Draft> | undefined;
  const autosave = createAutosave(
    value,
    async (draft, from) => {
      await latest.options.save(draft, record, from);
      forgetFailedSave(key);
    },
    typeof kept?.draft === typeof value ? kept : undefined,
  );
  autosave.follow(() => {
    store.remove(name);
    name = keptAs();
    const unsaved = autosave.unsaved();
    if (unsaved) store.set(name, JSON.stringify(unsaved));
  });

  const leave = async () => {
    if (await autosave.flush()) return;
    const { draft, error } = autosave.state();
    const text = typeof draft === 'string' ? draft : options.textOf?.(draft);
    const retry = async () => {
      autosave.retry();
      if (!(await autosave.flush())) throw autosave.state().error;
    };
    const message = `Could not save ${what}.`;
    reportFailedSave({ message, key, text, error, retry, isSameUser, waitsForUser: true });
  };
  return { record, autosave, latest, leave };
}
