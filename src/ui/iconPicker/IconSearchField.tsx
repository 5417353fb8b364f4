import { Search, X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './IconSearchField.module.css';

interface IconSearchFieldProps {
  value: string;
  onChange: (query: string) => void;
  /** A phone's keyboard would cover half of the icons. */
  takesFocus: boolean;
}

export function IconSearchField({ value, onChange, takesFocus }: IconSearchFieldProps) {
  const box = useRef<HTMLInputElement>(null);
  useEffect(() => {
    if (takesFocus) box.current?.focus({ preventScroll: true });
  }, [takesFocus]);

  return (
    <div className={styles.field}>
      <Search className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
      <input
        ref={box}
        className={classes(forms.textControl, forms.compactTextControl, styles.box)}
        aria-label="Search icons"
        placeholder="Search icons, emoji, custom…"
        autoComplete="off"
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
      {value && (
        <IconButton
          className={styles.clear}
          label="Clear search"
          onClick={() => {
            onChange('');
            box.current?.focus();
          }}
        >
          <X size={14} strokeWidth={2} aria-hidden="true" />
        </IconButton>
      )}
    </div>
  );
}
