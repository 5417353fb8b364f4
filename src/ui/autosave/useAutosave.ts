import { useEffect, useEffectEvent, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import * as z from 'zod/mini';
import { forgetFailedSave, reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser, useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';
import { createAutosave, type Unsaved } from './autosave.ts';

export interface UseAutosaveOptions<Draft, Id> {
  /** The id of what is edited. With another one the box starts anew, and the old draft is saved. */
  record: Id;
  /** What is edited of it, as the user calls it: "the notes". */
  what: string;
  /** What the server holds. */
  value: Draft;
  /**
   * Saves to the record that it is given, which may no longer be on view; fails when that fails.
   * `from` is what the server held when the changes began.
   */
  save: (draft: Draft, record: Id, from: Draft) => Promise<unknown>;
  /** The pause after a change, in ms. */
  delay?: number;
  /** What can be copied from the shell's notice, where the draft is more than a text. */
  textOf?: (draft: Draft) => string;
  /** Names the draft on this device, where `what` or the record's id may be another after a reload. */
  keptAs?: string | undefined;
}

/**
 * A text that saves itself after a pause, when its box is left, when the page is hidden and when its
 * screen goes away; a failure after that is shown by the shell. Until it is saved it is kept on this
 * device, and there again after a reload. Await `flush` before whatever needs the text on the server.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a value that differs is news
  useLayoutEffect(() => receive(), [JSON.stringify(value)]);

  useEffect(() => {
    const whenHidden = () => {
      if (document.visibilityState === 'hidden') editing.autosave.flush();
    };
    document.addEventListener('visibilitychange', whenHidden);
    // What an earlier page had left goes out at once.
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
    /** For the box: while it has the focus no answer replaces its text. */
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
  // As it is called now: its record may have another name by the time of the next page.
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
