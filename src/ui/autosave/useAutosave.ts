import { useEffect, useEffectEvent, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { forgetFailedSave, reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';
import { createAutosave } from './autosave.ts';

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
}

/**
 * A text that saves itself after a pause, when its box is left, when the page is hidden and when its
 * screen goes away; a failure after that is shown by the shell. Await `flush` before whatever needs
 * the text on the server.
 */
export function useAutosave<Draft, Id extends string | number>(
  options: UseAutosaveOptions<Draft, Id>,
) {
  const { record, value, delay = 800 } = options;
  const [kept, setKept] = useState(() => startEditing(options));
  const editing = kept.record === record ? kept : startEditing(options);
  if (editing !== kept) setKept(editing);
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

function startEditing<Draft, Id>(options: UseAutosaveOptions<Draft, Id>) {
  const { record, what } = options;
  const key = `${what} ${record}`;
  const isSameUser = rememberUser();
  const latest = { options, hasFocus: false };
  const autosave = createAutosave(options.value, async (draft, from) => {
    await latest.options.save(draft, record, from);
    forgetFailedSave(key);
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
