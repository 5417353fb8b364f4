/*
 * Sets the breadcrumbs and draws the top of an issues screen, either as a full page header or as a
 * slim row. Both use the same controls, whose button opens the dialog held by the layout.
 */
import { Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { useBreadcrumbs } from '#/ui/frame/breadcrumbs.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import look from '../issues.module.css';
import { useIssuesGround } from '../issuesContext.ts';

interface IssuesPageHeaderProps {
  title: string;
  /**
   * In the quiet form this takes the place of the heading and is announced when it changes.
   */
  subtitle: string;
  /** Shows only the breadcrumbs instead of a title, and "New issue" as a plus icon. */
  quiet?: boolean;
  /** Additional controls. */
  children?: ReactNode;
}

export function IssuesPageHeader({ title, subtitle, quiet, children }: IssuesPageHeaderProps) {
  const { newIssue } = useIssuesGround();
  useBreadcrumbs([{ label: 'Issues', path: '/issues' }, { label: title }]);
  // `newIssue` is wrapped in a function because its argument is the parent. Passed directly, it
  // would receive the click event as one.
  const controls = (
    <>
      {children}
      <Button
        size={quiet ? 'sm' : 'md'}
        {...(quiet && { variant: 'ghost', 'aria-label': 'Add calendar entry' })}
        onClick={() => newIssue()}
      >
        <Plus size={16} aria-hidden="true" />
        {!quiet && 'New issue'}
      </Button>
    </>
  );
  if (!quiet) return <PageHeader title={title} summary={subtitle} actions={controls} />;
  return (
    <div className={look.head}>
      <p className={classes(look.heading, look.fills)} aria-live="polite">
        {subtitle}
      </p>
      {controls}
    </div>
  );
}
