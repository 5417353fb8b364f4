import { deviceDateText } from '#/ui/dates/dates.ts';
import type { Issue } from '../records.ts';
import { issueTreeOrder } from '../tree.ts';

export interface HistoryGroup {
  title: string;
  issues: Issue[];
}

/** Issues whose parent is filtered out come after the tree. */
export function allInTreeOrder(issues: Issue[]): HistoryGroup[] {
  return [{ title: 'All issues', issues: [...new Set([...issueTreeOrder(issues), ...issues])] }];
}

/** The latest first. */
export function byMonthOfClosing(closed: Issue[]): HistoryGroup[] {
  const closedAt = (issue: Issue) => issue.closed_at ?? '';
  const latestFirst = closed.toSorted(
    (one, other) =>
      Number(closedAt(one) < closedAt(other)) - Number(closedAt(one) > closedAt(other)),
  );
  const groups = new Map<string, HistoryGroup>();
  for (const issue of latestFirst) {
    // Formatting a month's name is slow, so it is done once per month.
    const date = issue.closed_at ? new Date(issue.closed_at) : null;
    const month = `${date?.getFullYear()} ${date?.getMonth()}`;
    const group = groups.get(month) ?? {
      title: date ? deviceDateText(date, { month: 'long', year: 'numeric' }) : 'Earlier',
      issues: [],
    };
    groups.set(month, group);
    group.issues.push(issue);
  }
  return [...groups.values()];
}
