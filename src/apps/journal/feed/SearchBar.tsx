/*
 * Provides the journal's search field and the hook that holds its state. The caller runs the hook
 * and passes its result to the bar, which attaches the `input` ref. The `button` ref is returned
 * for the caller to attach, and its element gets the focus back when the search closes.
 */
import { Search, X } from 'lucide-react';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useSlashKey } from '#/ui/fields/useSlashKey.ts';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useEscapeKey } from '../useEscapeKey.ts';
import styles from './feed.module.css';

export function SearchBar({ search }: { search: ReturnType<typeof useJournalSearchHotkey> }) {
  return (
    <search className={styles.searchBar}>
      <Search size={16} strokeWidth={1.75} aria-hidden="true" />
      <input
        ref={search.input}
        className={classes(forms.textControl, styles.searchInput)}
        aria-label="Search journal"
        placeholder="Search your journal…"
        autoComplete="off"
        enterKeyHint="search"
        value={search.query}
        onChange={(event) => search.setQuery(event.target.value)}
      />
      <IconButton label="Close search" onClick={search.close}>
        <X size={16} aria-hidden="true" />
      </IconButton>
    </search>
  );
}

/** "/" opens the search and Escape closes it. */
export function useJournalSearchHotkey() {
  const [isOpen, setIsOpen] = useState(false);
  const [query, setQuery] = useState('');
  const input = useRef<HTMLInputElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  const open = () => {
    // Renders at once, so that a field which only appears with the open search exists when the
    // next line focuses it.
    flushSync(() => setIsOpen(true));
    input.current?.focus();
  };
  const close = () => {
    // Escape calls this too, and must change nothing while the search is closed.
    if (!isOpen) return;
    // Also rendered at once: if the focused field is removed, the focus falls to the body before
    // the check below.
    flushSync(() => {
      setQuery('');
      setIsOpen(false);
    });
    // Focus that is already on another element stays there.
    if (document.activeElement === document.body) button.current?.focus();
  };
  useSlashKey(open);
  useEscapeKey(close);
  return { isOpen, query, setQuery, input, button, open, close };
}
