import { type ChangeEvent, useLayoutEffect, useReducer, useRef, useState } from 'react';
import { useSaveOnLeaving } from './useSaveOnLeaving.ts';

export interface CommitOnBlurOptions {
  value: string;
  /** Saves the trimmed text. */
  onCommit: (text: string) => void;
  /** What is wrong with a text, beyond the input's own constraints; the browser shows it. */
  problemOf?: ((text: string) => string | undefined) | undefined;
  /** Completes what was typed, before it is checked and saved. */
  complete?: ((typed: string) => string) | undefined;
}

interface Typing {
  /** What was typed and not committed yet: no answer replaces it. */
  typed?: string | undefined;
  /** What was committed over a value, shown until that changes. */
  committed?: { text: string; over: string } | undefined;
  reported?: string;
}

/**
 * `box` makes an input or text area save on blur, when its screen closes and when the page is hidden.
 * Use the record's id as the `key` of the input, so that no text ends up in another record.
 */
export function useCommitOnBlur<Box extends HTMLInputElement | HTMLTextAreaElement>({
  value,
  onCommit,
  problemOf,
  complete = (typed) => typed,
}: CommitOnBlurOptions) {
  const ref = useRef<Box>(null);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [field] = useState<Typing>({});
  const unanswered = () => (field.committed?.over === value ? field.committed.text : value);

  useLayoutEffect(() => {
    if (field.committed?.over !== value) field.committed = undefined;
  }, [field, value]);

  const type = (typed: string | undefined) => {
    field.typed = typed;
    redraw();
  };
  /** Saves what was typed, unless the input's constraints forbid it. */
  const commit = (): boolean => {
    const box = ref.current;
    if (!box) return false;
    box.setCustomValidity(problemOf?.(complete(box.value)) ?? '');
    if (!box.checkValidity()) return false;
    const text = field.typed === undefined ? undefined : complete(field.typed.trim());
    type(undefined);
    // Restoring the old text while another one is being saved is a change too.
    if (text !== undefined && (text !== value || text !== unanswered())) {
      field.committed = { text, over: value };
      onCommit(text);
    }
    return true;
  };
  useSaveOnLeaving(() => {
    if (field.typed !== undefined) commit();
  });

  return {
    /** Updates the text, for an input that passes a string instead of an event. */
    type,
    commit,
    /** Discards what was typed. */
    reset: () => {
      field.committed = undefined;
      type(undefined);
    },
    box: {
      ref,
      value: field.typed ?? unanswered(),
      onChange: (event: ChangeEvent<Box>) => type(event.target.value),
      onFocus: () => {
        // What was refused is saved again if the user comes back to it.
        if (unanswered() !== value) field.typed = unanswered();
      },
      onBlur: () => {
        // Another window may have the focus, and this input will get it back later.
        if (commit() || document.activeElement === ref.current) return;
        // The message takes the focus back: only once per text, or the keyboard could never leave.
        if (field.reported !== ref.current?.value) ref.current?.reportValidity();
        field.reported = ref.current?.value ?? '';
      },
    },
  };
}
