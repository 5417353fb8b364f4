/** Draws the changes that are on their way into the lists. The sidebar needs it for its counts. */

import { useMutationState } from '@tanstack/react-query';
import type { Edit } from '#/api/merging.ts';
import type { Issue, IssueFields } from './records.ts';
import { type IssueMove, rankedAfterMove } from './tree.ts';

export const changesKey = ['issues', 'optimistic'];

/** For an edited title or description: its form says why it failed, so it has a key of its own. */
export const textsKey = ({ id }: Pick<Issue, 'id'>) => [...changesKey, id];

export interface Staging {
  issue_ids: number[];
  staged: boolean;
  /** Allows finished cards to return to the board. */
  restore_closed?: true;
}

export interface IssueUpdate<Of = Issue> {
  issue: Of;
  patch: Partial<IssueFields>;
}

export type IssueChange = Staging | IssueUpdate<Pick<Issue, 'id'>> | IssueMove;

export const usePendingChanges = () =>
  useMutationState({
    filters: { mutationKey: changesKey, status: 'pending' },
    select: ({ state: { variables }, options: { mutationKey = [] } }) => {
      const id = mutationKey[changesKey.length] as number | undefined;
      if (id === undefined) return variables as IssueChange;
      return { issue: { id }, patch: (variables as Edit<Partial<IssueFields>>).to };
    },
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
