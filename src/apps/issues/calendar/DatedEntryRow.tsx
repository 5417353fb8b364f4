/*
 * Draws a dated issue as a link with its date, its name, what it is a task for, and a badge.
 * `entryLink` and `IssueStateBadge` are exported separately, so that the month's cells can lay out
 * the same link and badge differently. Both take their `data-state` from `markOf`, which keeps a
 * row and its badge marked alike.
 */
import { Link } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import { issuePath } from '../IssueLink.tsx';
import look from '../issues.module.css';
import type { DatedIssue, IssueState, Readiness } from '../records.ts';
import { dateText } from '../when/dateText.ts';
import styles from './entries.module.css';

/** The issue's back link leads to the calendar, even when it was opened from Home. */
export const entryLink = (entry: DatedIssue) => ({
  to: issuePath(entry),
  state: { issuesReturn: '/issues/calendar' },
  'data-state': markOf(entry),
});

/**
 * Being a task outweighs the state: a finished task is marked 'task', not 'done'.
 */
const markOf = ({ state, task_for }: Partial<Readiness>) => (task_for ? 'task' : state);

export function DatedEntryRow({ entry }: { entry: DatedIssue }) {
  return (
    <Link {...entryLink(entry)} className={classes(styles.state, styles.row)}>
      <span className={look.fills}>
        <span className={classes(look.small, styles.block)}>{dateText(entry)}</span>
        <strong className={classes(entry.state === 'cancelled' && look.struck)}>
          {entry.name}
        </strong>
        {entry.task_for && (
          <span className={classes(look.small, styles.block)}>For {entry.task_for.name}</span>
        )}
      </span>
      <IssueStateBadge entry={entry} />
    </Link>
  );
}

const issueStateLabels: Record<IssueState, string> = {
  done: 'Done',
  ready: 'Ready',
  not_ready: 'Not ready',
  cancelled: 'Cancelled',
  to_book: 'To book',
};

export function IssueStateBadge({ entry }: { entry: Partial<Readiness> }) {
  const { state, task_for, before_done, before_total } = entry;
  // Without a state there is no badge, even for a task.
  if (!state) return null;
  // Tasks know two labels, so one that is 'ready' reads "To do".
  const ofTask = state === 'done' ? 'Done' : 'To do';
  // A visit that is not ready shows its progress instead of a label: 2 and 5 give "2 of 5 done". A
  // state without a label is shown as it is.
  const ofVisit =
    state === 'not_ready'
      ? `${before_done} of ${before_total} done`
      : (issueStateLabels[state] ?? state);
  return (
    <span className={classes(styles.state, styles.badge)} data-state={markOf(entry)}>
      {task_for ? ofTask : ofVisit}
    </span>
  );
}
