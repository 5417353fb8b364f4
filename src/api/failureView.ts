import { MutationObserver, type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useLayoutEffect, useState } from 'react';
import { ApiError } from './ApiError.ts';
import { isSame } from './isSame.ts';
import { dismiss, factsOf, type Save, store, useSaves } from './saves.ts';

/**
 * The saves of which components say right now why they failed. Each component observes its save, so that
 * whoever looks into the list of saves is told.
 */
const onView = new Map<MutationObserver, Save>();

function putOnView(cache: QueryClient, save: Save): () => void {
  const component = new MutationObserver(cache, {});
  onView.set(component, save);
  save.addObserver(component);
  const end = (said: Error | null) => {
    onView.delete(component);
    save.removeObserver(component);
    // A file that is too large, or of a wrong type, is said once. The shell still has what was typed.
    const isRefusedFile = said instanceof ApiError && [413, 415].includes(said.status);
    const isOver = isRefusedFile && !factsOf(save).text && ![...onView.values()].includes(save);
    if (isOver) dismiss(cache, save);
  };
  // Not at once: what makes it needless may have been pressed just now, and the shell would still say it.
  return () => void setTimeout(end, 400, save.state.error);
}

/** What the shell says of a failure. One that is said stands for all that would be said in the same words. */
export function wordsOf(save: Save): string {
  const { message, reason, text } = factsOf(save);
  return JSON.stringify([message, reason, text]);
}

/** What has failed, and nobody on view says so. One that is tried again stays until it is saved. */
export const useUnsaidFailures = (): Save[] =>
  useSaves(
    (save) =>
      save.state.status !== 'success' &&
      factsOf(save).reason !== undefined &&
      ![...onView.values()].some((said) => said === save || wordsOf(said) === wordsOf(save)),
  );

/** The part of a save that a component needs to show why it failed. */
export interface FailingSave {
  error: unknown;
  /** The `useSave`'s last save. */
  lastSave?: Save | undefined;
}

export type FailingSaves = FailingSave | readonly FailingSave[];

/**
 * The reason why the first failed one of these saves failed, for the component that shows it, or
 * `sentence` if the server gives none. It stands for all that failed for the same reason; the shell says
 * the others. Once the component is gone, the shell says what it was about: the `title`, which only dialogs
 * have, or else the page.
 */
export function useFailureText(
  savings: FailingSaves,
  sentence: string,
  isOnView = true,
  title?: unknown,
): string | undefined {
  const cache = useQueryClient();
  const all = [savings].flat();
  const errors = all.map(({ error }) => error);
  // A failure shown before the dialog was closed, or by the shell since, is not shown when it reopens.
  const [old, setOld] = useState<readonly unknown[]>(title === undefined ? [] : errors);
  if (!isOnView && errors.some((error) => error && !old.includes(error))) setOld(errors);
  const failures = all.filter(({ error }) => error && !(isOnView && old.includes(error)));
  const textOf = ({ lastSave }: FailingSave) => (lastSave && factsOf(lastSave).reason) || sentence;
  const text = failures[0] && textOf(failures[0]);
  const said = failures.filter((one) => textOf(one) === text);
  // If one fails that is still on its way, this component will say so too.
  const pending = all.filter(({ lastSave }) => lastSave?.state.status === 'pending');
  const saves = isOnView ? [...said, ...pending].flatMap(({ lastSave }) => lastSave ?? []) : [];
  const [shown, setShown] = useState(saves);
  if (!isSame(shown.map(idOf), saves.map(idOf))) setShown(saves);
  useLayoutEffect(() => {
    for (const { lastSave } of all) {
      if (!lastSave || factsOf(lastSave).message) continue;
      factsOf(lastSave).message = messageOf(sentence, title);
      // Its page may be closed before it is sent.
      void store(lastSave);
    }
  });
  useLayoutEffect(() => {
    const ends = shown.map((save) => putOnView(cache, save));
    return () => {
      for (const end of ends) end();
    };
  }, [cache, shown]);
  return text;
}

const idOf = ({ mutationId }: Save) => mutationId;

/** For a button that closes what has shown these failures: nobody says them again. */
export function useDismissFailures(savings: FailingSaves): () => void {
  const cache = useQueryClient();
  return () => {
    for (const { error, lastSave } of [savings].flat())
      if (error && lastSave) dismiss(cache, lastSave);
  };
}

/** For the shell: "Use Butter: Could not save." Without a dialog, the page's heading says what it is about. */
function messageOf(sentence: string, title: unknown): string {
  const heading = document.querySelector('main h1') ?? document.querySelector('h1');
  const about = typeof title === 'string' ? title.replace(/\?$/, '') : heading?.textContent;
  return `${about ? `${about}: ` : ''}${sentence}`;
}
