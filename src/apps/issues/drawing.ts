/** Draws the changes that are on their way into the lists. The sidebar needs it for its counts. */

import { useMutationState } from '@tanstack/react-query';
import type { Issue, IssueFields } from './records.ts';
import { type IssueMove, rankedAfterMove } from './tree.ts';

export const changesKey = ['issues', 'optimistic'];

export interface Staging {
  issue_ids: number[];
  staged: boolean;
  /** Allows finished cards to return to the board. */
  restore_closed?: true;
}

export interface IssueUpdate {
  issue: Issue;
  patch: Partial<IssueFields>;
}

export type IssueChange = Staging | IssueUpdate | IssueMove;

export const usePendingChanges = () =>
  useMutationState({
    filters: { mutationKey: changesKey, status: 'pending' },
    select: ({ state }) => state.variables as IssueChange,
  });

/** Returns the same issues in the same order, with copies of the changed ones. */
export function drawn(issues: Issue[], change: IssueChange): Issue[] {
  if ('target' in change) return rankedAfterMove(issues, change);
  const [ids, patch] =
    'patch' in change
      ? [new Set([change.issue.id]), change.patch]
      : [new Set(change.issue_ids), { staged: change.staged }];
  return issues.map((issue) => (ids.has(issue.id) ? { ...issue, ...patch } : issue));
}
