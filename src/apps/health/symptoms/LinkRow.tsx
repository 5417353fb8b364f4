import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link, type LinkProps } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import look from './symptoms.module.css';

export interface LinkRowProps extends LinkProps {
  /** A picture or an icon. */
  start?: ReactNode;
  /** A short text before the chevron. */
  end?: ReactNode;
}

/** A row that links to a page of its own. */
export function LinkRow({ start, end, children, ...link }: LinkRowProps) {
  return (
    <Link {...link} className={look.row}>
      {start}
      <span className={look.words}>{children}</span>
      {end && <span className={classes(look.quiet, look.unbroken)}>{end}</span>}
      <Chevron />
    </Link>
  );
}

export const Chevron = () => <ChevronRight size={16} className={look.chevron} aria-hidden="true" />;
