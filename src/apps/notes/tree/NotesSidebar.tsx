/*
 * Keeps the filter text and feeds the page tree with the notebook narrowed down by it. Names are
 * matched at once, while hits in page bodies join when the search has answered. Text, hits and
 * pages each pass through a deferred value before the tree is computed, so the search box always
 * shows the latest typing while the tree may lag behind it.
 */
import { Plus, Trash2 } from 'lucide-react';
import { useCallback, useDeferredValue, useMemo, useState } from 'react';
import { NavLink, useLocation } from 'react-router';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useNoteSearch } from '../client.ts';
import { filterNoteTree } from '../notebook.ts';
import { noteIdInPath } from '../paths.ts';
import { useListedNotebook } from '../useListedNotebook.ts';
import { useNewNotePage } from '../useNewNotePage.ts';
import styles from './NotesSidebar.module.css';
import { NoteTree } from './NoteTree.tsx';

export function NotesSidebar() {
  const currentId = noteIdInPath(useLocation().pathname);
  const [filter, setFilter] = useState('');
  const notebook = useListedNotebook();
  const search = useNoteSearch(filter);
  const open = useNewNotePage();
  // Clears the filter first, as the new page might not match it and would be missing from the
  // tree. Null makes a page at the top level. The callback is memoized because the tree hands it
  // to its memoized rows.
  const newPage = useCallback(
    (parentId: string | null) => {
      setFilter('');
      open({ parentId });
    },
    [open],
  );
  // The tree is updated at low priority: neither typing nor the open page waits for it.
  const shownFilter = useDeferredValue(filter.trim());
  const hits = useDeferredValue(search.data);
  // The first render gets null even if the notebook is there already, so the sidebar appears
  // before the tree is built.
  const pages = useDeferredValue(notebook.data ?? null, null);
  // Null means that there is nothing to draw yet. An empty list is different: it still renders the
  // tree, which then says that no pages match.
  const entries = useMemo(() => {
    const hitIds = hits?.map((hit) => hit.entry_id);
    return pages && filterNoteTree(pages, shownFilter, hitIds);
  }, [pages, shownFilter, hits]);

  return (
    <nav className={styles.sidebar} aria-label="Notes navigation">
      <div className={styles.heading}>
        <h2>Pages</h2>
        <IconButton label="New page" onClick={() => newPage(null)}>
          <Plus size={16} aria-hidden="true" />
        </IconButton>
      </div>
      <SearchBox label="Filter pages" size="sm" value={filter} onChange={setFilter} />
      <Loaded read={notebook} loading="Loading pages…" failed="Could not load pages.">
        {() =>
          entries && (
            <NoteTree
              entries={entries}
              currentId={currentId}
              filter={shownFilter}
              onAddSubPage={newPage}
            />
          )
        }
      </Loaded>
      {search.isError && <ReadFailure>Body search is unavailable.</ReadFailure>}
      <NavLink to="/notes/trash" className={styles.trash}>
        <Trash2 size={16} strokeWidth={1.75} aria-hidden="true" />
        Trash
      </NavLink>
    </nav>
  );
}
