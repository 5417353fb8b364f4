/*
 * Breaks one shelf of companies down by sector, as rows with a count, a bar and a few names. The
 * catalogue is read for that shelf and grouped in this component, so the counts, bars and opened
 * lists come from the same response. One sector at most is open at a time, and its companies are
 * drawn by Sector, which also offers to move them or to open them on the companies page.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import type { CompanyShelf } from '#/ui/app/reply.ts';
import { StackedBar } from '#/ui/charts/StackedBar.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useCompanyCatalogue } from '../client.ts';
import { CompanyLogo } from '../companies/CompanyLogo.tsx';
import { MoveToShelfMenu } from '../companies/MoveToShelfMenu.tsx';
import { noSector } from '../companies/shelves.ts';
import { JobsLoadState } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { companyPath, shelfPath } from '../paths.ts';
import { interestLevelLabel, type ListedCompany } from '../records.ts';
import { namesOf } from '../texts.ts';
import styles from './cards.module.css';

interface CompaniesBySectorBlockProps {
  shelf: CompanyShelf;
  disabled: boolean;
}

export function CompaniesBySectorBlock({ shelf, disabled }: CompaniesBySectorBlockProps) {
  const catalogue = useCompanyCatalogue({ shelf: [shelf] });
  // Undefined means that no sector is open. The empty string is a real value here, the group
  // without a sector, so compare with === and don't test whether it is truthy.
  const [opened, setOpened] = useState<string>();
  const all = catalogue.data?.companies ?? [];
  // Companies without a sector share the key '', which is replaced by a label only when drawn.
  // Groups of 3, 9 and 5 companies are listed as 9, 5, 3.
  const sectors = [...groupBy(all, ({ sector }) => sector ?? '')].sort(
    ([, a], [, b]) => b.length - a.length,
  );
  // The bars are measured against the largest sector and not the whole shelf: with 9 as the
  // largest, a sector of 3 fills a third. An empty shelf gives 0.
  const largest = sectors[0]?.[1].length ?? 0;
  return (
    <section className={look.stack} aria-label="Companies by sector">
      <div className={look.tight}>
        <p className={look.spread}>
          <b>{interestLevelLabel(shelf)}</b> <span className={look.figure}>{all.length}</span>
        </p>
        <p className={look.subtle}>
          By sector, largest first. Press a sector to see its companies.
        </p>
      </div>
      <JobsLoadState read={catalogue}>
        {() => (
          <div className={styles.rows}>
            {sectors.map(([sector, companies]) => (
              <div key={sector}>
                <button
                  type="button"
                  className={classes(look.pressable, styles.sector)}
                  aria-expanded={opened === sector}
                  onClick={() => setOpened(opened === sector ? undefined : sector)}
                >
                  <span className={look.spread}>
                    <b>{sector || noSector}</b>{' '}
                    <span className={look.figure}>{companies.length}</span>
                  </span>
                  <StackedBar
                    className={styles.share}
                    total={largest}
                    segments={[
                      { name: sector, value: companies.length, color: 'var(--color-primary)' },
                    ]}
                  />
                  <span className={look.subtle}>{namesOf(companies.slice(0, 4))}</span>
                </button>
                {opened === sector && (
                  <Sector companies={companies} to={shelfPath(shelf, sector)} canMove={!disabled} />
                )}
              </div>
            ))}
          </div>
        )}
      </JobsLoadState>
    </section>
  );
}

/**
 * Mounted only while its sector is open, so state kept in this component is lost when the sector
 * is closed.
 */
function Sector({
  companies,
  to,
  canMove,
}: {
  companies: ListedCompany[];
  to: string;
  /**
   * False removes the move menu but leaves the links.
   */
  canMove: boolean;
}) {
  // This limits only the rows that are drawn. The menu below gets the full array, so "Move all"
  // includes companies that the list hasn't reached yet.
  const { shown, end } = useGrowingList(companies.length);
  return (
    <div className={styles.opened}>
      <ul className={look.list}>
        {companies.slice(0, shown).map(({ uuid, name, place, work_mode }) => (
          <li key={uuid} className={styles.row}>
            <CompanyLogo uuid={uuid} name={name} size={20} />
            <span className={styles.words}>
              <Link className={look.link} to={companyPath(uuid)}>
                {name}
              </Link>
            </span>
            <span className={look.subtle}>{dotted(place, work_mode)}</span>
          </li>
        ))}
      </ul>
      {end}
      <div className={classes(look.spread, styles.ways)}>
        {canMove && <MoveToShelfMenu companies={companies} label="Move all" />}
        <Link className={look.link} to={to}>
          Open in Companies ›
        </Link>
      </div>
    </div>
  );
}
