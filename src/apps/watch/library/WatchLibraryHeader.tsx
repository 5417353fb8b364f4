/*
 * Draws the library's heading, its search box and the link for adding a title. The text in the box
 * is local state, and onSearch gets it on submit. The query prop comes back from the owner, and a
 * ref to the last search tells an outside change from the echo of the box's own submit.
 */
import { Search } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import { useSlashKey } from '#/ui/fields/useSlashKey.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { isFocusFree } from '#/ui/kit/whenDrawn.ts';
import header from '#/ui/page/PageHeader.module.css';
import styles from './WatchLibraryHeader.module.css';

interface SearchProps {
  query?: string | undefined;
  autoFocus?: boolean;
  onSearch: (text: string) => void;
}

export function WatchLibraryHeader({ title, ...search }: SearchProps & { title: string }) {
  return (
    <header className={styles.header}>
      <h1 className={header.title}>{title}</h1>
      <LibrarySearchBox {...search} />
      <Button asChild>
        <Link to="/watch/find">+ Add a title</Link>
      </Button>
    </header>
  );
}

function LibrarySearchBox({ query = '', autoFocus = false, onSearch }: SearchProps) {
  const field = useRef<HTMLInputElement>(null);
  const [typed, setTyped] = useState(query);
  // Keeps the first value, so a search that later turns autoFocus on, as in WatchSearchPage,
  // doesn't pull the focus back to the field.
  const [focusesAtStart] = useState(autoFocus);
  /** The search on view, or on its way: what is typed since stays. */
  const search = useRef(query);
  // After submitting "dune", the ref already holds "dune" when that query arrives, so "dune 2"
  // typed meanwhile is kept. A query that differs from the ref, as after going back, replaces the
  // text.
  useEffect(() => {
    if (search.current !== query) setTyped(query);
    search.current = query;
  }, [query]);
  useEffect(() => {
    if (focusesAtStart && isFocusFree()) field.current?.focus();
  }, [focusesAtStart]);
  useSlashKey(() => field.current?.focus());

  return (
    // biome-ignore lint/a11y/useSemanticElements: it is also a form
    <form
      role="search"
      aria-label="Search library"
      className={styles.search}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        // Must be set before onSearch, or the effect would take the returning query for an outside
        // change. Blank text is passed on as ''.
        search.current = typed.trim();
        onSearch(search.current);
      }}
    >
      <IconButton type="submit" label="Search library" className={styles.submit}>
        <Search size={16} strokeWidth={1.75} aria-hidden="true" />
      </IconButton>
      <input
        ref={field}
        type="search"
        autoComplete="off"
        className={classes(forms.textControl, styles.field)}
        aria-label="Search your library"
        aria-keyshortcuts="/"
        placeholder="Search your library"
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
      />
      <kbd>/</kbd>
    </form>
  );
}
