/*
 * Renders a controlled search input between an icon and a clear button that exists only while
 * there is text. Typing and clearing both report through `onChange`, and the caller passes the new
 * text back. The class and size style the surrounding box, whereas the remaining attributes go to
 * the input.
 */
import { Search, X } from 'lucide-react';
import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import forms from './forms.module.css';
import { IconButton } from './IconButton.tsx';
import styles from './SearchBox.module.css';

export interface SearchBoxProps extends Omit<ComponentPropsWithRef<'input'>, 'size' | 'onChange'> {
  /** The accessible name, and the placeholder unless another is given. */
  label: string;
  value: string;
  onChange: (text: string) => void;
  /**
   * Picks a class; the input's own numeric `size` attribute is left out of the props.
   */
  size?: 'sm' | 'md' | 'lg';
}

/** A search field that can be cleared. `useAddressText` keeps its text in the URL. */
export function SearchBox({
  label,
  value,
  onChange,
  size = 'md',
  className,
  ...rest
}: SearchBoxProps) {
  return (
    <div className={classes(styles.field, styles[size], className)}>
      <Search className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
      <input
        type="search"
        autoComplete="off"
        placeholder={label}
        {...rest}
        className={classes(forms.textControl, styles.box)}
        aria-label={label}
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
      {value && (
        <IconButton
          className={styles.clear}
          label="Clear search"
          onClick={({ currentTarget }) => {
            // Focuses the input before clearing: the empty text removes this button, and the focus
            // would be lost with it.
            currentTarget.parentElement?.querySelector('input')?.focus();
            onChange('');
          }}
        >
          <X size={14} strokeWidth={2} aria-hidden="true" />
        </IconButton>
      )}
    </div>
  );
}
