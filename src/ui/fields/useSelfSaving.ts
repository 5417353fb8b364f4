import { useLayoutEffect, useReducer, useState } from 'react';
import { isSame } from '#/api/isSame.ts';
import type { Edit } from '#/api/merging.ts';
import { useStableCallback } from '#/ui/kit/useStableCallback.ts';
import { useSaveOnLeaving } from './useSaveOnLeaving.ts';

/** The `useSave` of a change. Its `source` names the record and the text. */
export interface SavingOfText<Text> {
  mutateAsync: (edit: Edit<Text>) => Promise<unknown>;
  isPending: boolean;
  error: unknown;
  variables: Edit<Text>;
}

/**
 * A text, or a record of several, that saves itself: after a pause in typing, when its field is left, and
 * when the page is left or hidden. Each time that is one more save of `saving`.
 */
export function useSelfSaving<Text>(value: Text, saving: SavingOfText<Text>, pause = 800) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [field] = useState(() => ({
    hasFocus: false,
    /** What was typed since the field got the focus: no answer replaces it. */
    typed: undefined as { text: Text } | undefined,
    /** The text before the changes that were not sent yet. */
    from: undefined as { text: Text } | undefined,
    timer: undefined as ReturnType<typeof setTimeout> | undefined,
    lastSave: Promise.resolve(true),
  }));
  // What was sent is shown until the record has it.
  const sent = saving.isPending || saving.error ? saving.variables : { from: value, to: value };

  /** Resolves to whether all of it is on the server. */
  const saveNow = useStableCallback((): Promise<boolean> => {
    clearTimeout(field.timer);
    const { from, typed } = field;
    field.from = undefined;
    if (!field.hasFocus) field.typed = undefined;
    if (from && typed && !isSame(from.text, typed.text)) {
      field.lastSave = saving.mutateAsync({ from: from.text, to: typed.text }).then(
        () => true,
        () => false,
      );
    }
    redraw();
    return field.lastSave;
  });
  useSaveOnLeaving(() => void saveNow());
  // After a sign-out, it would be sent as the next user.
  useLayoutEffect(() => () => clearTimeout(field.timer), [field]);

  return {
    text: field.typed ? field.typed.text : sent.to,
    change: (text: Text) => {
      field.from ??= { text: saving.error ? sent.from : (field.typed?.text ?? sent.to) };
      field.typed = { text };
      clearTimeout(field.timer);
      field.timer = setTimeout(saveNow, pause);
      redraw();
    },
    saveNow,
    /** Whether something was typed that was not sent yet. */
    isUnsent: field.from !== undefined,
    /** For the field, or for an element around several. */
    handlers: {
      onFocus: () => {
        field.hasFocus = true;
      },
      onBlur: () => {
        field.hasFocus = false;
        void saveNow();
      },
    },
  };
}
