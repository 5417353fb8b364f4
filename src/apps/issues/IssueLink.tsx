/*
 * Links to the page of an issue, at a path made from its encoded identifier, and keeps the current
 * query string. The address of the list travels in the router state. A link followed from an issue
 * that already carries such an address passes it on, so a chain of issues still leads back to the
 * list where it began.
 */
import type { ReactNode } from 'react';
import { Link, type Location, useLocation } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import look from './issues.module.css';
import type { Issue } from './records.ts';

interface IssueLinkProps {
  issue: Pick<Issue, 'identifier' | 'name'>;
  className?: string | undefined;
  children?: ReactNode;
}

/** Keeps the filters, and remembers the current list for the way back. */
export function IssueLink({ issue, className, children = issue.name }: IssueLinkProps) {
  const location = useLocation();
  return (
    <Link
      className={classes(look.link, className)}
      to={issuePath(issue) + location.search}
      state={{ issuesReturn: carriedReturn(location) ?? location.pathname + location.search }}
      // Dragging the link should drag its card instead.
      draggable={false}
    >
      {children}
    </Link>
  );
}

export const issuePath = ({ identifier }: Pick<Issue, 'identifier'>) =>
  `/issues/${encodeURIComponent(identifier)}`;

/**
 * The state of a location can be null or have another shape, so anything but a string counts as no
 * return address.
 */
export function carriedReturn({ state }: Location): string | undefined {
  return typeof state?.issuesReturn === 'string' ? state.issuesReturn : undefined;
}
