/*
 * Shows the first pages of a list that is already sorted as cards, each with its parent, a preview
 * of its text and the number of its sub-pages. It doesn't sort, so the caller decides what counts
 * as recent.
 */
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { plural } from '#/ui/kit/plural.ts';
import { findNote } from '../ancestors.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import { countChildNotes } from '../notebook.ts';
import { notePath } from '../paths.ts';
import type { Notebook } from '../records.ts';
import { formatDaysAgo, markdownPreviewText } from '../texts.ts';
import styles from './home.module.css';

/**
 * Also the offset at which EarlierPages starts. With five pages, the cards take indexes 0 to 2 and
 * the rows 3 and 4; two separate numbers could repeat or skip pages.
 */
export const recentCount = 3;

export function RecentPages({ pages }: { pages: Notebook }) {
  return (
    <section>
      <h2 className={styles.heading}>Pick up where you left off</h2>
      <div className={styles.cards}>
        {pages.slice(0, recentCount).map((page) => {
          const parent = findNote(pages, page.parent_id);
          // Counts direct children only, and only those in the given list, so pages that the
          // caller left out don't add to it.
          const subPages = countChildNotes(pages, page.id);
          return (
            <Link
              key={page.id}
              to={notePath(page.id)}
              className={styles.card}
              inert={isUnsaved(page.id)}
            >
              <span className={styles.cardHead}>
                <NoteIcon page={page} variant="tile" size="md" />
                <span className={styles.hitText}>
                  <span className={styles.name}>{page.name}</span>
                  {parent && <span className={styles.fact}>in {parent.name}</span>}
                </span>
              </span>
              <span className={styles.preview}>
                {markdownPreviewText(page.snippet) || 'An empty page, ready for an idea.'}
              </span>
              <span className={styles.fact}>
                {formatDaysAgo(page.updated_at)}
                {subPages > 0 && ` · ${plural(subPages, 'sub-page')}`}
              </span>
            </Link>
          );
        })}
      </div>
    </section>
  );
}
