/*
 * Turns the flat notebook into one screen of a sheet that the user goes down level by level. The
 * panel looks its page up by the level's id, and everything else follows from whether one was
 * found: heading, links, and the parent for a new page. Typing a filter replaces the list of
 * children with matches from the whole notebook, found through names and a separate body search.
 * Going deeper is left to the caller, which gets the next level through onPush. Both lists draw
 * their rows with the same link and grow in steps.
 */
import { ArrowUpRight, BookOpen, ChevronRight, House, Plus, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Link, useLocation } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import type { SheetLevel } from '#/ui/app/app.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { findNote } from '../ancestors.ts';
import { useNoteSearch } from '../client.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import {
  ancestorNames,
  countChildNotes,
  listChildNotes,
  matchNotes,
  noPages,
} from '../notebook.ts';
import { noteIdInPath, notePath } from '../paths.ts';
import type { Notebook, NotebookEntry } from '../records.ts';
import { useListedNotebook } from '../useListedNotebook.ts';
import { useNewNotePage } from '../useNewNotePage.ts';
import styles from './DrawerNotesPanel.module.css';

interface DrawerNotesPanelProps {
  /**
   * An empty object stands for the top level, an object with an id for that page's sub-pages.
   */
  level: SheetLevel;
  onPush: (level: SheetLevel) => void;
}

/** One level of the tree in the phone's navigation sheet: the top level, or one page's sub-pages. */
export function DrawerNotesPanel({ level, onPush }: DrawerNotesPanelProps) {
  // The listed notebook also holds new pages that the server has yet to create, so they show up
  // here at once.
  const notebook = useListedNotebook();
  const entries = notebook.data ?? noPages;
  // Undefined at the top level, but also while the notebook loads or when the id isn't in it. The
  // panel then looks and acts like the top level.
  const page = findNote(entries, level.id);
  const [filter, setFilter] = useState('');
  // A filter of spaces only becomes an empty string, which counts as no filter and keeps the tree
  // on screen.
  const query = filter.trim();
  const search = useNoteSearch(query);
  // Stays undefined until the body search has data, so matchNotes has to do without the ids until
  // then. A failed search only adds a notice below the list.
  const hitIds = search.data?.map((hit) => hit.entry_id);
  const newPage = useNewNotePage();
  // Spread into both add buttons. The parent comes from the page that was found, not from
  // level.id, so an id that isn't in the notebook gives null and a page at the top level.
  const add = { onClick: () => newPage({ parentId: page?.id ?? null }) };

  return (
    <div className={styles.panel}>
      {page && (
        <p className={styles.place}>
          {['Notes', ancestorNames(entries, page.id)].filter(Boolean).join(' / ')}
        </p>
      )}
      <div className={styles.head}>
        {page ? <NoteIcon page={page} size="lg" /> : <BookOpen size={24} aria-hidden="true" />}
        <h2>{page?.name ?? 'Notes'}</h2>
        {!page && (
          <IconButton label="New page" {...add}>
            <Plus size={20} aria-hidden="true" />
          </IconButton>
        )}
      </div>
      {!page && <SearchBox label="Filter pages" value={filter} onChange={setFilter} />}
      <nav aria-label="Notes navigation">
        <Loaded read={notebook} loading="Loading pages…" failed="Could not load pages.">
          {() =>
            query ? (
              <Matches entries={entries} matches={matchNotes(entries, query, hitIds)} of={query} />
            ) : (
              <>
                <Link to={page ? notePath(page.id) : '/notes'} className={styles.item}>
                  {page ? <ArrowUpRight {...glyph} /> : <House {...glyph} />}
                  <span className={styles.name}>{page ? `Open ${page.name}` : 'Notes home'}</span>
                </Link>
                <h3 className={styles.group}>{page ? 'Sub-pages' : 'Pages'}</h3>
                <Children entries={entries} parentId={page?.id ?? null} onPush={onPush} />
                {page ? (
                  <button type="button" className={styles.item} {...add}>
                    <Plus {...glyph} />
                    New sub-page
                  </button>
                ) : (
                  <Link to="/notes/trash" className={styles.item}>
                    <Trash2 {...glyph} />
                    Trash
                  </Link>
                )}
              </>
            )
          }
        </Loaded>
      </nav>
      {search.isError && <Notice tone="error">Body search is unavailable.</Notice>}
    </div>
  );
}

const glyph = { size: 18, strokeWidth: 1.75, 'aria-hidden': true };

interface ChildrenProps extends Pick<DrawerNotesPanelProps, 'onPush'> {
  entries: Notebook;
  /**
   * Null asks for the pages at the top level.
   */
  parentId: string | null;
}

function Children({ entries, parentId, onPush }: ChildrenProps) {
  const children = listChildNotes(entries, parentId);
  // Only the first rows are drawn, and end has to be rendered after them for the list to go on.
  const { shown, end } = useGrowingList(children.length);
  return (
    <>
      {children.slice(0, shown).map((page) => {
        // Counted for drawn rows only. A page with 0 sub-pages gets no button, so one can't go
        // down to an empty level from here.
        const count = countChildNotes(entries, page.id);
        return (
          <div key={page.id} className={styles.row}>
            <PageLink page={page} />
            {count > 0 && (
              <button
                type="button"
                className={styles.down}
                aria-label={`Sub-pages of ${page.name}`}
                onClick={() => onPush({ id: page.id })}
              >
                {count}
                <ChevronRight {...glyph} />
              </button>
            )}
          </div>
        );
      })}
      {end}
    </>
  );
}

function Matches({ entries, matches, of }: { entries: Notebook; matches: Notebook; of: string }) {
  // Has to stand before the early return: React needs the same hooks in each render, also when the
  // matches drop to none.
  const { shown, end } = useGrowingList(matches.length, { of });
  if (!matches.length) return <p className={styles.none}>No pages match.</p>;
  return (
    <>
      {matches.slice(0, shown).map((page) => (
        <PageLink key={page.id} page={page} place={ancestorNames(entries, page.id) || 'Notes'} />
      ))}
      {end}
    </>
  );
}

/**
 * A page with an unsaved id is inert, as the server can't open it yet. Only search results pass a
 * place, since in the tree the level itself tells where a page is.
 */
function PageLink({ page, place }: { page: NotebookEntry; place?: string }) {
  const isCurrent = noteIdInPath(useLocation().pathname) === page.id;
  return (
    <Link
      to={notePath(page.id)}
      className={styles.item}
      inert={isUnsaved(page.id)}
      aria-current={isCurrent ? 'page' : undefined}
    >
      <NoteIcon page={page} size="md" />
      <span className={styles.name}>
        {page.name}
        {place && <small className={styles.name}>{place}</small>}
      </span>
    </Link>
  );
}
