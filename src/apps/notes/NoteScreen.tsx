/*
 * Lays out a Notes screen and works out where the current page sits in the notebook. `NoteScreen`
 * passes the entries and the id on to `NoteBreadcrumbs`, which draws a trail from the top level
 * down and a link back to the parent. With no entries, or an id that isn't among them, both lead
 * just to `/notes`.
 */
import { BookOpen, ChevronRight } from 'lucide-react';
import { memo, type ReactNode } from 'react';
import { Link } from 'react-router';
import { BackLink } from '#/ui/page/BackLink.tsx';
import { findNote, listNoteAncestors } from './ancestors.ts';
import { NoteIcon } from './NoteIcon.tsx';
import styles from './NoteScreen.module.css';
import { noPages } from './notebook.ts';
import { notePath } from './paths.ts';
import type { Notebook } from './records.ts';

interface NoteBreadcrumbsProps {
  entries?: Notebook;
  currentId?: string | undefined;
}

interface NoteScreenProps extends NoteBreadcrumbsProps {
  /** Shown at the end of the top bar. */
  tools?: ReactNode;
  children: ReactNode;
}

/** The frame of a Notes screen: a top bar with breadcrumbs, and a column of text. */
export function NoteScreen({ tools, children, ...place }: NoteScreenProps) {
  return (
    <>
      <div className={styles.topBar}>
        <NoteBreadcrumbs {...place} />
        <div className={styles.tools}>{tools}</div>
      </div>
      <div className={styles.column}>{children}</div>
    </>
  );
}

/**
 * `memo` compares the props by identity, so new `children` alone don't render the trail again.
 * `noPages` is a shared value: a fresh `[]` on each render would miss the index that
 * `ancestors.ts` caches per list object.
 */
const NoteBreadcrumbs = memo(function NoteBreadcrumbs({
  entries = noPages,
  currentId,
}: NoteBreadcrumbsProps) {
  const ancestors = listNoteAncestors(entries, currentId);
  // This is the very object that ends the trail, which is why `page === current` can mark that
  // step.
  const current = findNote(entries, currentId);
  // Ancestors run from the top down, so the last is the direct parent: for Rome under Travel ›
  // Italy, it is Italy. A top-level page has none.
  const parent = ancestors.at(-1);
  return (
    <>
      <nav className={styles.trail} aria-label="Page breadcrumbs">
        <Link to="/notes" className={styles.root}>
          <BookOpen size={16} strokeWidth={1.75} aria-hidden="true" />
          Notes
        </Link>
        {(current ? [...ancestors, current] : ancestors).map((page) => (
          <span key={page.id} className={styles.step}>
            <ChevronRight size={14} aria-hidden="true" />
            <Link to={notePath(page.id)} aria-current={page === current ? 'page' : undefined}>
              <NoteIcon page={page} />
              <span className={styles.name}>{page.name}</span>
            </Link>
          </span>
        ))}
      </nav>
      <BackLink to={parent ? notePath(parent.id) : '/notes'} className={styles.back}>
        <span className={styles.name}>{parent?.name ?? 'Notes'}</span>
      </BackLink>
    </>
  );
});
