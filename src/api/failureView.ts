import { useQueryClient } from '@tanstack/react-query';
import { useCallback, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { factsOf, type Save, unsaved } from './saves.ts';

/** What the component that shows the failures of a `useSave` says; the shell says the same once it is gone. */
export interface FailureView {
  sentence?: string;
  /** What it is about: the title of its dialog. */
  title?: string | undefined;
}

/** For the shell: "Use Butter: Could not save." Without a dialog, the page's heading says what it is about. */
export function messageOf({ sentence, title }: FailureView): string {
  const heading = document.querySelector('main h1') ?? document.querySelector('h1');
  const about = title ?? heading?.textContent;
  return `${about ? `${about}: ` : ''}${sentence ?? 'Could not save your last change.'}`;
}

/** The saves of which a component says right now why they failed: one entry for each component. */
const onView = new Set<{ save: Save }>();
const listeners = new Set<() => void>();

function putOnView(save: Save): () => void {
  const tell = () => {
    for (const listener of listeners) listener();
  };
  const entry = { save };
  onView.add(entry);
  tell();
  return () => {
    onView.delete(entry);
    tell();
  };
}

/** What has failed, and nobody on view says so. One that is tried again stays until it is saved. */
export function useUnsaidFailures(): Save[] {
  const cache = useQueryClient();
  const find = () =>
    unsaved(cache).filter(
      (save) =>
        factsOf(save).reason !== undefined && ![...onView].some((entry) => entry.save === save),
    );
  const follow = useCallback(
    (tell: () => void) => {
      const stop = cache.getMutationCache().subscribe(tell);
      listeners.add(tell);
      return () => {
        stop();
        listeners.delete(tell);
      };
    },
    [cache],
  );
  useSyncExternalStore(follow, () =>
    find()
      .map((save) => `${factsOf(save).id} ${save.state.status}`)
      .join(),
  );
  return find();
}

/** The part of a write that a component needs to show why it failed. */
export interface FailingWrite {
  error: unknown;
  failureView: FailureView;
  /** The `useSave`'s last save. */
  lastSave?: Save | undefined;
}

export type FailingWrites = FailingWrite | readonly FailingWrite[];

/**
 * The reason why the first failed one of these writes failed, for the component that shows it, or
 * `sentence` if the server gives none. Once the component is gone, the shell says what it was about: the
 * `title`, which only dialogs have, or else the page.
 */
export function useFailureText(
  writes: FailingWrites,
  sentence: string,
  isOnView = true,
  title?: unknown,
): string | undefined {
  const all = [writes].flat();
  useLayoutEffect(() => {
    for (const { failureView } of all) {
      failureView.sentence = sentence;
      failureView.title = typeof title === 'string' ? title.replace(/\?$/, '') : undefined;
    }
  });
  const errors = all.map(({ error }) => error);
  // A failure shown before the dialog was closed, or by the shell since, is not shown when it reopens.
  const [old, setOld] = useState<readonly unknown[]>(title === undefined ? [] : errors);
  if (!isOnView && errors.some((error) => error && !old.includes(error))) setOld(errors);
  const failed = all.find(({ error }) => error && !(isOnView && old.includes(error)));
  // If one fails that is still under way, this component will say so too.
  const underWay = all.find(({ lastSave }) => lastSave?.state.status === 'pending');
  const save = isOnView ? (failed ?? underWay)?.lastSave : undefined;
  useLayoutEffect(() => save && putOnView(save), [save]);
  return failed && ((failed.lastSave && factsOf(failed.lastSave).reason) || sentence);
}
