import { type ChangeEvent, useLayoutEffect, useRef, useState } from 'react';
import { useSaveOnLeaving } from './useSaveOnLeaving.ts';

export interface CommitOnBlurOptions {
  value: string;
  /** Saves the trimmed text. */
  onCommit: (text: string) => void;
  /** Commits every change as typed, and nothing more on blur. */
  saveOnChange?: boolean | undefined;
  /** What is wrong with a text, beyond the input's own constraints; the browser shows it. */
  problemOf?: ((text: string) => string | undefined) | undefined;
}

/**
 * `box` makes an input or text area save on blur, when its screen closes and when the page is hidden.
 * Use the record's id as the `key` of the input, so that no text ends up in another record.
 */
export function useCommitOnBlur<Box extends HTMLInputElement | HTMLTextAreaElement>({
  value,
  onCommit,
  saveOnChange = false,
  problemOf,
}: CommitOnBlurOptions) {
  const ref = useRef<Box>(null);
  const [text, setText] = useState(value);
  // A saved text is saved again only if the user comes back to it, for example after a failure.
  const stage = useRef<'untouched' | 'typed' | 'saved' | 'returned'>('untouched');
  const unanswered = useRef<string>(undefined);
  const reported = useRef<string>(undefined);

  useLayoutEffect(() => {
    unanswered.current = undefined;
    // The response to an earlier save must not discard letters typed since.
    const typing = stage.current === 'typed' && document.activeElement === ref.current;
    if (typing) return;
    stage.current = 'untouched';
    setText(value);
  }, [value]);

  /** Saves the input's text, unless its constraints forbid it. */
  const commit = (): boolean => {
    const box = ref.current;
    if (!box) return false;
    if (!saveOnChange) {
      box.setCustomValidity(problemOf?.(box.value) ?? '');
      if (!box.checkValidity()) return false;
    }
    // An input may show a value differently, for example without line breaks: that isn't a change.
    if (stage.current === 'untouched') return true;
    stage.current = 'saved';
    // Restoring the old text while another one is being saved is a change too.
    const isChanged = box.value !== value || box.value !== (unanswered.current ?? value);
    if (!saveOnChange && isChanged) {
      const trimmed = box.value.trim();
      unanswered.current = trimmed;
      setText(trimmed);
      onCommit(trimmed);
    }
    return true;
  };

  useSaveOnLeaving(() => {
    if (stage.current === 'typed') commit();
  });

  const type = (typed: string) => {
    stage.current = 'typed';
    setText(typed);
    if (saveOnChange) onCommit(typed);
  };

  return {
    /** Updates the text, for an input that passes a string instead of an event. */
    type,
    commit,
    /** Discards what was typed. */
    reset: () => {
      stage.current = 'untouched';
      setText(value);
    },
    box: {
      ref,
      value: text,
      onChange: (event: ChangeEvent<Box>) => type(event.target.value),
      onFocus: () => {
        if (stage.current === 'saved') stage.current = 'returned';
      },
      onBlur: () => {
        if (stage.current === 'saved' || commit()) return;
        // Another window has the focus, and this input will get it back later.
        if (document.activeElement === ref.current) return;
        // The message takes the focus back: only once per text, or the keyboard could never leave.
        if (reported.current !== text) ref.current?.reportValidity();
        reported.current = text;
      },
    },
  };
}
