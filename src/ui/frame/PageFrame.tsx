import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { type Breadcrumb, useBreadcrumbs } from './breadcrumbs.tsx';
import styles from './PageFrame.module.css';
import { usePageTitle } from './pageTitle.tsx';

export interface PageFrameProps {
  /** The breadcrumbs of this screen; the last label is the page's title. */
  breadcrumbs?: readonly Breadcrumb[];
  /** Denser typography, for screens with measurements. */
  instrument?: boolean;
  /** A narrow column for reading: one record, one form. */
  narrow?: boolean;
  children: ReactNode;
}

const noTrail: readonly Breadcrumb[] = [];

/** The frame of a screen: its breadcrumbs, its title and its centred column of blocks. */
export function PageFrame({ breadcrumbs = noTrail, instrument, narrow, children }: PageFrameProps) {
  useBreadcrumbs(breadcrumbs);
  usePageTitle(breadcrumbs.at(-1)?.label);
  return (
    <div className={classes(styles.page, instrument && styles.instrument, narrow && styles.narrow)}>
      {children}
    </div>
  );
}
