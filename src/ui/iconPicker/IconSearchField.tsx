/*
 * The search box of the picker, controlled by its parent and focused on opening where that is
 * wanted.
 */
import { useEffect, useRef } from 'react';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import styles from './IconSearchField.module.css';

interface IconSearchFieldProps {
  value: string;
  onChange: (query: string) => void;
  /** False on a phone, whose keyboard would cover half of the icons. */
  takesFocus: boolean;
}

export function IconSearchField({ value, onChange, takesFocus }: IconSearchFieldProps) {
  const box = useRef<HTMLInputElement>(null);
  // Runs when the field appears and when `takesFocus` changes, not at each key. `preventScroll`
  // keeps the page in place while the picker opens. Turning false doesn't take the focus away.
  useEffect(() => {
    if (takesFocus) box.current?.focus({ preventScroll: true });
  }, [takesFocus]);

  return (
    <SearchBox
      ref={box}
      type="text"
      size="sm"
      className={styles.field}
      label="Search icons"
      placeholder="Search icons, emoji, custom…"
      value={value}
      onChange={onChange}
    />
  );
}
