import { type ChangeEvent, useLayoutEffect, useRef, useState } from 'react';
import { useSaveOnLeaving } from './useSaveOnLeaving.ts';

export interface CommitOnBlurOptions {
  value: string;
  /** Saves the trimmed text. */
  onCommit: (text: string) => void;
  /** Commits every change as typed, and nothing more when the box is left. */
  saveOnChange?: boolean | undefined;
  /** What is wrong with a text, beyond the box's own constraints; the platform shows it. */
  problemOf?: ((text: string) => string | undefined) | undefined;
}

/**
 * `box` makes a text box or text area save when it is left, when its screen goes away and when the
 * page is hidden. Give the box the record's id as its `key`, so that no text moves to another record.
 */
export function useCommitOnBlur<Box extends HTMLInputElement | HTMLTextAreaElement>({
  value,
  onCommit,
  saveOnChange = false,
  problemOf,
}: CommitOnBlurOptions) {
  const ref = useRef<Box>(null);
  const [text, setText] = useState(value);
  // A saved text is saved again only when the user comes back to it, as after a failure.
  const stage = useRef<'untouched' | 'typed' | 'saved' | 'returned'>('untouched');
  const unanswered = useRef<string>(undefined);
  const reported = useRef<string>(undefined);

  useLayoutEffect(() => {
    unanswered.current = undefined;
    // The answer to an earlier save must not wipe the letters typed since.
    const typing = stage.current === 'typed' && document.activeElement === ref.current;
    if (typing) return;
    stage.current = 'untouched';
    setText(value);
  }, [value]);

  /** Saves what the box holds, unless its constraints forbid it. */
  const commit = (): boolean => {
    const box = ref.current;
    if (!box) return false;
    if (!saveOnChange) {
      box.setCustomValidity(problemOf?.(box.value) ?? '');
      if (!box.checkValidity()) return false;
    }
    // A box may show a value differently, such as without its line breaks: that is no change.
    if (stage.current === 'untouched') return true;
    stage.current = 'saved';
    // Putting the old text back while another one is being saved is a change, too.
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
    /** Takes what the box holds now, for a box that gives a text in place of an event. */
    type,
    commit,
    /** Forgets what was typed. */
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
        // Another window has the focus, and this box keeps its own for later.
        if (document.activeElement === ref.current) return;
        // The message takes the focus back: once for a text, or the keyboard could never leave.
        if (reported.current !== text) ref.current?.reportValidity();
        reported.current = text;
      },
    },
  };
}
