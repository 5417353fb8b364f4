/*
 * Shows how pages link to each other, once as a side panel with both directions and once as a row
 * of chips below the text. The panel renders one list component twice, and the props decide which
 * query is read, which end of a link the row opens and what it says. Page names are not part of a
 * link, so they are looked up in the notebook entries handed in from the page. Both exports are
 * memoized, so they skip rendering as long as the page passes the same id and entries, as it does
 * while text is typed.
 */
import { CircleAlert, FileText } from 'lucide-react';
import { memo, type ReactNode } from 'react';
import { Link } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { findNote } from '../ancestors.ts';
import { useNoteBacklinks, useNoteOutgoingLinks } from '../client.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import { notePath } from '../paths.ts';
import type { Notebook, NoteLink } from '../records.ts';
import pageStyles from './NotePage.module.css';
import styles from './PanelSection.module.css';
import { PanelSection } from './PanelSection.tsx';

interface LinksProps {
  id: string;
  entries: Notebook;
}

/** The links to a page, and the links on it. */
export const NoteLinksPanel = memo(function NoteLinksPanel({ id, entries }: LinksProps) {
  // Both queries are hooks called inside the props, so they have to run on each render in this
  // order. Putting either list behind a condition would break that.
  return (
    <>
      <LinkList
        title="Backlinks"
        none="No backlinks"
        read={useNoteBacklinks(id)}
        leadsTo={(link) => link.source_entry_id}
        textOf={(link) => (
          <span>
            {findNote(entries, link.source_entry_id)?.name}
            <span className={styles.address}>{link.canonical_uri}</span>
          </span>
        )}
      />
      <LinkList
        title="Outgoing Links"
        none="No outgoing links"
        read={useNoteOutgoingLinks(id)}
        leadsTo={(link) => link.target_entry_id}
        textOf={(link) => link.anchor || link.canonical_uri}
      />
    </>
  );
});

interface LinkListProps {
  title: string;
  none: string;
  read: ReturnType<typeof useNoteBacklinks>;
  /**
   * Null means that there is no page to open; the row then links to '#'.
   */
  leadsTo: (link: NoteLink) => string | null;
  textOf: (link: NoteLink) => ReactNode;
}

function LinkList({ title, none, read, leadsTo, textOf }: LinkListProps) {
  // The count is undefined until the links have been read, which keeps "not known yet" apart from
  // 0.
  return (
    <PanelSection title={title} count={read.data?.length}>
      <Loaded read={read} loading="Loading links…" failed="Could not load links.">
        {(links) =>
          links.length ? (
            <ul className={styles.list}>
              {links.map((link) => {
                // The broken mark below doesn't depend on this id: it tests the link's target in
                // both lists.
                const pageId = leadsTo(link);
                return (
                  <li key={link.id}>
                    <Link to={pageId ? notePath(pageId) : '#'} className={styles.row}>
                      <FileText size={16} strokeWidth={1.75} aria-hidden="true" />
                      {textOf(link)}
                      {link.target_entry_id === null && (
                        <CircleAlert
                          size={16}
                          className={styles.warning}
                          role="img"
                          aria-label="Broken link"
                        />
                      )}
                    </Link>
                  </li>
                );
              })}
            </ul>
          ) : (
            <p className={styles.none}>{none}</p>
          )
        }
      </Loaded>
    </PanelSection>
  );
}

/** The pages that link to this one, shown below its text. */
export const LinkedFrom = memo(function LinkedFrom({ id, entries }: LinksProps) {
  const { data: backlinks } = useNoteBacklinks(id);
  // Loading, a failed read and an empty list all end here, so nothing but actual links takes up
  // space under the text.
  if (!backlinks?.length) return null;
  return (
    <section className={classes(pageStyles.chips, pageStyles.linkedFrom)} aria-label="Linked from">
      <h2>Linked from</h2>
      {backlinks.map((link) => {
        // The source may be missing from the entries, for instance while the notebook loads; the
        // chip still works, with a general name.
        const source = findNote(entries, link.source_entry_id);
        return (
          <Link key={link.id} to={notePath(link.source_entry_id)} className={pageStyles.chip}>
            <NoteIcon page={source} />
            {source?.name ?? 'Related note'}
          </Link>
        );
      })}
    </section>
  );
});
