/*
 * Small pieces shared by the sorting cards: a line for one company and a link to the companies
 * page.
 */
import { Link } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import { CompanyLogo } from '../companies/CompanyLogo.tsx';
import look from '../jobs.module.css';
import type { ListedCompany } from '../records.ts';
import styles from './cards.module.css';

/** A company in a card's row, with the assistant's note about it. */
export function CompanyLine({
  company,
  note,
}: {
  company: ListedCompany;
  /**
   * An empty note counts as none, just like null, and the company's own description is shown
   * instead.
   */
  note: string | null | undefined;
}) {
  return (
    <>
      <CompanyLogo uuid={company.uuid} name={company.name} />
      <span className={classes(look.tight, styles.words)}>
        <b>{company.name}</b> <span className={look.subtle}>{note || company.does}</span>
      </span>
    </>
  );
}

/**
 * Callers can pass the path of a single shelf.
 */
export function SeeThemLink({ to = '/jobs/companies' }: { to?: string }) {
  return (
    <Link className={look.link} to={to}>
      See them in Companies ›
    </Link>
  );
}
