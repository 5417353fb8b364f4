import { useLayoutEffect, useRef } from 'react';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { isUntitled, longestTitle } from '../records.ts';
import styles from './NotePage.module.css';

interface TitleFieldProps {
  title: string;
  initialTitle: string;
  onChange: (title: string) => void;
  onEnter: () => void;
}

/** A single line of any length. A new page's "Untitled" is selected, so that typing replaces it. */
export function TitleField({ title, initialTitle, onChange, onEnter }: TitleFieldProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  const isTyped = useRef(false);
  // The server may name a new page "Untitled 2" meanwhile: typing still replaces that.
  useLayoutEffect(() => {
    const isOn = field.current === document.activeElement;
    if (isOn && !isTyped.current && isUntitled(title)) field.current?.select();
  }, [title]);
  return (
    <GrowingTextArea
      ref={field}
      bare
      className={styles.title}
      aria-label="Note title"
      maxLength={longestTitle}
      autoFocus={isUntitled(initialTitle)}
      enterKeyHint="next"
      data-typed-anew={isUntitled(title)}
      value={title}
      onChange={(text) => {
        isTyped.current = true;
        onChange(text.replace(/\r?\n/g, ' '));
      }}
      onFocus={({ currentTarget }) => isUntitled(title) && currentTarget.select()}
      onBlur={() => title.trim() && onChange(title.trim())}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
        event.preventDefault();
        event.currentTarget.blur();
        onEnter();
      }}
    />
  );
}
