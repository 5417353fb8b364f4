/*
 * Puts a Jobs screen into the shared page frame, with its breadcrumb trail and a text column that
 * can be widened.
 */
import type { ReactNode } from 'react';
import type { Breadcrumb } from '#/ui/frame/breadcrumbs.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { classes } from '#/ui/kit/classes.ts';
import styles from './JobsPageFrame.module.css';
import look from './jobs.module.css';

interface JobsPageFrameProps {
  title?: string;
  parent?: Breadcrumb | undefined;
  wide?: boolean;
  children: ReactNode;
}

export function JobsPageFrame({ title, parent, wide = false, children }: JobsPageFrameProps) {
  // Without a title this is the Jobs start page, and a `parent` is ignored. Otherwise the trail
  // runs Jobs, the parent if given, then the title, which has no path.
  const trail = title
    ? [{ label: 'Jobs', path: '/jobs' }, ...(parent ? [parent] : []), { label: title }]
    : [{ label: 'Jobs' }];
  return (
    <PageFrame breadcrumbs={trail}>
      <div className={classes(look.text, styles.column, wide && styles.wide)}>{children}</div>
    </PageFrame>
  );
}
