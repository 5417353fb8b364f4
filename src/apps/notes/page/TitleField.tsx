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
  return (
    <GrowingTextArea
      bare
      className={styles.title}
      aria-label="Note title"
      maxLength={longestTitle}
      autoFocus={isUntitled(initialTitle)}
      enterKeyHint="next"
      value={title}
      onChange={(text) => onChange(text.replace(/\r?\n/g, ' '))}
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
