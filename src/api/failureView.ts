import { useLayoutEffect, useState } from 'react';
import { ApiError, errorText } from './ApiError.ts';
import type { FailedSave } from './failedSaves.ts';

/**
 * Knows whether a piece on view says that a write has failed. While there is none, because its dialog
 * was closed or its screen left, the shell says it, in the same words.
 */
export interface FailureView {
  isSaid: () => boolean;
  /** Says that a piece with these words has come into view; gives what to call when it goes. */
  open: (sentence: string) => () => void;
  /** The words of the last such piece. */
  sentence: () => string | undefined;
  textOf: (error: unknown, sentence: string) => string;
}

export function createFailureView(reasonOf: FailedSave['reasonOf']): FailureView {
  let pieces = 0;
  let lastSentence: string | undefined;
  return {
    isSaid: () => pieces > 0,
    open(sentence) {
      pieces += 1;
      lastSentence = sentence;
      return () => {
        pieces -= 1;
      };
    },
    sentence: () => lastSentence,
    textOf: (error, sentence) =>
      reasonOf && error instanceof ApiError
        ? (reasonOf(error) ?? sentence)
        : errorText(error, sentence),
  };
}

/** What a piece needs of a write to say why it failed. */
export interface FailingWrite {
  error: unknown;
  failureView: FailureView;
}

export type FailingWrites = FailingWrite | readonly FailingWrite[];

/**
 * Why the first of these writes that has failed did so, for the piece that shows it: `sentence` when
 * the server gives no reason. Once the piece has gone, the shell puts `title` before it, which only a
 * dialog has: "Use Butter".
 */
export function useFailureText(
  writes: FailingWrites,
  sentence: string,
  isOnView = true,
  title?: unknown,
): string | undefined {
  const all = [writes].flat();
  const elsewhere =
    typeof title === 'string' ? `${title.replace(/\?$/, '')}: ${sentence}` : sentence;
  useLayoutEffect(() => {
    const endings = all.map(({ failureView }) => failureView.open(elsewhere));
    const end = () => {
      for (const one of endings) one();
    };
    if (isOnView) return end;
    // The shell has its words now.
    end();
  });
  const errors = all.map(({ error }) => error);
  // What a dialog said before it was closed, or the shell since, is no news when it opens again.
  const [old, setOld] = useState<readonly unknown[]>(title === undefined ? [] : errors);
  if (!isOnView && errors.some((error) => error && !old.includes(error))) setOld(errors);
  const failed = all.find(({ error }) => error && !(isOnView && old.includes(error)));
  return failed?.failureView.textOf(failed.error, sentence);
}
