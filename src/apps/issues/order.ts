/** The user's order of issues with the same parent. The sidebar loads this, but not the tree. */

import type { Issue } from './records.ts';

export const sameParentAndProject = (one: Issue, other: Issue): boolean =>
  one.parent_id === other.parent_id && one.project_id === other.project_id;

export const inUsersOrder = (one: Issue, other: Issue): number =>
  one.project_id - other.project_id || one.rank - other.rank || one.id - other.id;

export interface IssueMove {
  issue: Issue;
  target: Issue;
  position: 'before' | 'after';
}

/** The list with the issue moved next to its target, and their siblings renumbered from 0. */
export function rankedAfterMove<T extends Issue>(issues: readonly T[], move: IssueMove): T[] {
  const { issue, target, position } = move;
  const order = issues
    .filter((other) => sameParentAndProject(other, issue) && other.id !== issue.id)
    .sort(inUsersOrder)
    .map(({ id }) => id);
  const place = order.indexOf(target.id);
  if (place < 0) return [...issues];
  order.splice(position === 'before' ? place : place + 1, 0, issue.id);
  const ranks = new Map(order.map((id, rank) => [id, rank]));
  return issues.map((other) => {
    const rank = ranks.get(other.id) ?? other.rank;
    return rank === other.rank ? other : { ...other, rank };
  });
}
