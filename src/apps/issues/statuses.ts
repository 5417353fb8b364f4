import type { Issue, IssueStatus } from './records.ts';

type WithStatus = Pick<Issue, 'status_id'>;

/** "To do", "In progress", "Done" and "Cancelled" have a special meaning on every screen. */
export const issueStatusTitle = (issue: WithStatus, statuses: readonly IssueStatus[]): string =>
  statuses.find((status) => status.id === issue.status_id)?.title ?? 'To do';

export function isIssueClosed(issue: WithStatus, statuses: readonly IssueStatus[]): boolean {
  const title = issueStatusTitle(issue, statuses);
  return title === 'Done' || title === 'Cancelled';
}

export const isInBacklog = (issue: Issue, statuses: readonly IssueStatus[]): boolean =>
  !issue.staged && !isIssueClosed(issue, statuses);
