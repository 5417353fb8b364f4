import { ArrowLeft } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link, type To } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import styles from './BackLink.module.css';

export interface BackLinkProps {
  to: To;
  className?: string | undefined;
  /** The name of the page above this one. */
  children: ReactNode;
}

/** The link to the parent page, at the top of a page on a phone. */
export function BackLink({ to, className, children }: BackLinkProps) {
  return (
    <Link to={to} className={classes(styles.link, className)}>
      <ArrowLeft size={16} aria-hidden="true" />
      {children}
    </Link>
  );
}
