/*
 * Draws a list of companies in one of two layouts, which the caller picks with `isWide`: a row of
 * columns, or a block with the details on a dotted line under the name. The column titles are a
 * component of their own, so one header can stand above several lists. Each row gets its closing
 * status from `statusOf` and hands its single company to the shelf menu.
 */
import { memo } from 'react';
import { Link } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { FindingFlags } from '../Flags.tsx';
import look from '../jobs.module.css';
import { companyPath } from '../paths.ts';
import type { ListedCompany } from '../records.ts';
import { CompanyLogo } from './CompanyLogo.tsx';
import styles from './CompanyRows.module.css';
import { MoveToShelfMenu } from './MoveToShelfMenu.tsx';
import { statusOf } from './shelves.ts';

/**
 * The last title follows the shelf, as the end cell does: `statusOf` gives the careers page check
 * for watched companies and other texts elsewhere.
 */
export function CompanyTableHeader({ watching }: { watching: boolean }) {
  // These titles stand in the same order as the cells of a wide row, so a column added or moved
  // here needs the same change in `CompanyRow`.
  const titles = ['Company', 'Place · mode', 'What they do', 'People', 'Money'];
  return (
    <div
      className={classes(styles.wide, styles.titles, watching && styles.watching)}
      aria-hidden="true"
    >
      {[...titles, watching ? 'Last check' : 'For you'].map((title) => (
        <span key={title}>{title}</span>
      ))}
    </div>
  );
}

export function CompanyRows({
  companies,
  isWide,
}: {
  companies: ListedCompany[];
  isWide: boolean;
}) {
  return (
    <ul>
      {companies.map((company) => (
        <CompanyRow key={company.uuid} company={company} isWide={isWide} />
      ))}
    </ul>
  );
}

/**
 * Thanks to `memo`, a row is drawn again only when it gets another `company` object or `isWide`
 * changes. An edited company must therefore arrive as a new object.
 */
const CompanyRow = memo(function CompanyRow({
  company,
  isWide,
}: {
  company: ListedCompany;
  isWide: boolean;
}) {
  const { uuid, name, shelf, place, work_mode, does } = company;
  const status = statusOf(company);
  return (
    <li
      className={classes(styles.row, isWide && styles.wide, shelf === 'watch' && styles.watching)}
    >
      <div className={styles.company}>
        <CompanyLogo uuid={uuid} name={name} />
        <div className={styles.name}>
          <Link to={companyPath(uuid)}>{name} ›</Link>
          <FindingFlags findings={company.findings} compact />
          {!isWide && <p className={look.subtle}>{dotted(place, work_mode, does)}</p>}
        </div>
      </div>
      {isWide && (
        <>
          <span className={look.subtle}>{dotted(place, work_mode)}</span>
          <span>{does || company.summary}</span>
          <span className={look.subtle}>{company.people}</span>
          <span className={look.subtle}>{company.money}</span>
        </>
      )}
      <div className={styles.end}>
        <span className={classes(styles.status, status.warns ? look.warning : look.subtle)}>
          {status.text}
        </span>
        <div className={styles.menu}>
          {' '}
          <MoveToShelfMenu
            companies={[company]}
            current={shelf}
            label={shelf === 'not_for_me' ? 'Bring back' : 'Move'}
          />
        </div>
      </div>
    </li>
  );
});
