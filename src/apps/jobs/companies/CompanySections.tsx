/*
 * Shows the companies of one shelf in named sections. They pass from a deferred copy through
 * `sectionsOf` and `inOrderOf`, and are then cut to what the growing list allows so far. On a wide
 * screen that limit counts companies across the sections; on a narrow one it counts sections, and
 * a folded section has a second growing list for its own rows. Each section also offers a menu
 * that moves all of its companies at once.
 */
import { memo, useDeferredValue, useMemo, useState } from 'react';
import type { CompanyShelf } from '#/ui/app/reply.ts';
import { classes } from '#/ui/kit/classes.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { useAtRest } from '#/ui/page/rest.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { firstOfGroups } from '../firstOfGroups.ts';
import look from '../jobs.module.css';
import type { ListedCompany } from '../records.ts';
import { namesOf } from '../texts.ts';
import { CompanyLogo } from './CompanyLogo.tsx';
import { CompanyRows, CompanyTableHeader } from './CompanyRows.tsx';
import styles from './CompanySections.module.css';
import { MoveToShelfMenu } from './MoveToShelfMenu.tsx';
import { inOrderOf, sectionsOf } from './shelves.ts';

interface CompanySectionsProps {
  /**
   * Picks the way of grouping and the last column title. Nothing here filters by it, so
   * `companies` must already be those of this shelf.
   */
  shelf: CompanyShelf;
  companies: ListedCompany[];
}

/** One shelf: a table on a wide screen, collapsible sections on a narrow one. */
export const CompanySections = memo(function CompanySections({
  shelf,
  companies: read,
}: CompanySectionsProps) {
  // Rendered at low priority, so typing never waits for it.
  const companies = useDeferredValue(read, []);
  const isWide = useWideScreen();
  // The first render works on the empty list given to `useDeferredValue`, so sections appear only
  // with the deferred render that follows.
  const sorted = useMemo(() => sectionsOf(companies, shelf), [companies, shelf]);
  // The largest section comes first, and each move changes their sizes.
  const { atRest, area } = useAtRest(sorted);
  // Only the order comes from `atRest`; names, companies and counts come from `sorted`. If A has 5
  // companies and B has 4, moving two out of A sorts B first, yet A stays on top with 3 as long as
  // `atRest` holds the earlier order.
  const sections = inOrderOf(sorted, atRest);
  // `list.shown` means a number of companies in the wide layout and a number of sections in the
  // narrow one, so it can't be carried from one branch to the other.
  const list = useGrowingList(isWide ? companies.length : sections.length, {
    of: String(isWide),
    step: 8,
  });

  if (!isWide) {
    return (
      <div ref={area}>
        {sections.slice(0, list.shown).map((section) => (
          <FoldedSection key={section.name} {...section} />
        ))}
        {list.end}
      </div>
    );
  }
  // With sections of 5 and 10 companies and 8 to show, the first gets 5 rows, the second 3, and
  // later sections are left out with their headings. The heading and the menu still use the full
  // `companies` of a section, so a move includes rows that are not drawn yet.
  const drawn = firstOfGroups(sections, ({ companies }) => companies.length, list.shown);
  return (
    <div ref={area}>
      <CompanyTableHeader watching={shelf === 'watch'} />
      {drawn.map(({ group: { name, companies }, shown }) => (
        <section key={name} aria-label={name}>
          <div className={classes(look.spread, styles.header)}>
            <h2 className={look.heading}>
              {name} · {companies.length}
            </h2>
            <MoveToShelfMenu companies={companies} label={`Move ${name}`} />
          </div>
          <CompanyRows companies={companies.slice(0, shown)} isWide />
        </section>
      ))}
      {list.end}
    </div>
  );
});

/**
 * The parent keys this by section name, so a section stays open when the order changes, but starts
 * closed again if it disappears and returns.
 */
function FoldedSection({ name, companies }: { name: string; companies: ListedCompany[] }) {
  const [open, setOpen] = useState(false);
  const { shown, end } = useGrowingList(companies.length);
  // Supplies both the logos and the names of the summary. The figure beside them counts the whole
  // section.
  const first = companies.slice(0, 4);
  return (
    <section className={styles.folded} aria-label={name}>
      <button
        type="button"
        className={classes(look.pressable, styles.summary)}
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <span className={styles.logos}>
          {first.map(({ uuid, name }) => (
            <CompanyLogo key={uuid} uuid={uuid} name={name} size={24} />
          ))}
        </span>
        <span className={look.tight}>
          <b>{name}</b> <span className={styles.names}>{namesOf(first)}</span>
        </span>{' '}
        <span className={look.figure}>{companies.length}</span>
        <span className={look.subtle} aria-hidden="true">
          {open ? '⌃' : '›'}
        </span>
      </button>
      {open && (
        <>
          <MoveToShelfMenu companies={companies} label={`Move ${name}`} />
          <CompanyRows companies={companies.slice(0, shown)} isWide={false} />
          {end}
        </>
      )}
    </section>
  );
}
