/*
 * Lists the pages that come after the recent cards, starting at index recentCount, so it has to
 * get the same array in the same order as RecentPages. It begins with at most seven rows, and the
 * button raises the limit given to the growing list to the number of earlier pages.
 */
import { memo, useState } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { findNote } from '../ancestors.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import { notePath } from '../paths.ts';
import type { Notebook, NotebookEntry } from '../records.ts';
import { formatDaysAgo } from '../texts.ts';
import styles from './home.module.css';
import { recentCount } from './RecentPages.tsx';

const shownAtFirst = 7;

export function EarlierPages({ pages }: { pages: Notebook }) {
  const [expanded, setExpanded] = useState(false);
  // Zero or negative if the cards already hold every page. With 12 pages it is 9, more than 7, so
  // the button appears.
  const earlier = pages.length - recentCount;
  // Stays above the early return, because hooks have to run in the same order on each render.
  const { shown, end } = useGrowingList(expanded ? earlier : shownAtFirst);
  if (earlier <= 0) return null;
  return (
    <section>
      <h2 className={styles.heading}>Earlier</h2>
      {pages.slice(recentCount, recentCount + shown).map((page) => (
        <PageRow key={page.id} page={page} parentName={findNote(pages, page.parent_id)?.name} />
      ))}
      {end}
      {!expanded && earlier > shownAtFirst && (
        <Button variant="ghost" size="sm" className={styles.more} onClick={() => setExpanded(true)}>
          Show all {pages.length} pages
        </Button>
      )}
    </section>
  );
}

/**
 * Gets the parent's name as a string instead of the notebook, so memo can skip a row whose page
 * object and parent name are unchanged. A page whose id is still unsaved is inert: it can't be
 * clicked or focused.
 */
const PageRow = memo(({ page, parentName }: { page: NotebookEntry; parentName?: string }) => (
  <Link to={notePath(page.id)} className={styles.row} inert={isUnsaved(page.id)}>
    <NoteIcon page={page} />
    <span className={styles.name}>{page.name}</span>
    <span className={styles.rowFacts}>
      {parentName !== undefined && <span className={styles.fact}>in {parentName}</span>}
      <span className={styles.fact}>{formatDaysAgo(page.updated_at)}</span>
    </span>
  </Link>
));
