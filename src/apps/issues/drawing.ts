/** Draws what is on its way into the lists. The sidebar needs it for its counts. */

import { useMutationState } from '@tanstack/react-query';
import type { Edit } from '#/api/merging.ts';
import { factsOf, type Save } from '#/api/saves.ts';
import { hasWaited } from '#/api/waiting.ts';
import { type IssueMove, rankedAfterMove } from './order.ts';
import type { Issue, IssueFields } from './records.ts';

export const changesKey = ['issues', 'optimistic'];

/** For a change of which the form says why it failed, such as that of a title or a date. */
export const formKey = ({ id }: Pick<Issue, 'id'>) => [...changesKey, id];

/** For issues that are being deleted. */
export const deletionKey = (deleted_ids: number[]) => [...changesKey, { deleted_ids }];

export interface Staging {
  issue_ids: number[];
  staged: boolean;
  /** Allows finished cards to return to the board. */
  restore_closed?: true;
  /** They were finished at the press: one that is reopened elsewhere before the network is back stays on the board. */
  finished?: boolean;
}

export interface IssueUpdate {
  issue: Issue;
  patch: Partial<IssueFields>;
}

interface IssuePatch {
  issue: Pick<Issue, 'id'>;
  patch: Partial<Issue>;
}

interface Deletion {
  deleted_ids: number[];
}

export type IssueChange = Staging | IssuePatch | Deletion | IssueMove;

export const usePendingChanges = () =>
  useMutationState({
    filters: {
      mutationKey: changesKey,
      status: 'pending',
      // The question before a deletion stands on the issue's page, and names what goes with it.
      predicate: (save) => !factsOf(save as Save).call?.deletes || hasWaited(save as Save),
    },
    select: ({ state: { variables }, options: { mutationKey = [] } }): IssueChange => {
      const of = mutationKey[changesKey.length] as number | Deletion | undefined;
      if (of === undefined) return variables as IssueChange;
      if (typeof of === 'object') return of;
      return { issue: { id: of }, patch: (variables as Edit<Partial<Issue>>).to };
    },
  });

/** Returns the same issues in the same order, with copies of the changed ones. */
export const drawn = (issues: Issue[], change: IssueChange): Issue[] =>
  'target' in change ? rankedAfterMove(issues, change) : withFields(issues, change);

/** The same for lists that don't have the user's order. */
export function withFields<One extends Pick<Issue, 'id'>>(issues: One[], change: IssueChange) {
  if ('target' in change) return issues;
  if ('deleted_ids' in change) {
    const gone = new Set(change.deleted_ids);
    return issues.filter(({ id }) => !gone.has(id));
  }
  const [ids, patch] =
    'patch' in change
      ? [new Set([change.issue.id]), change.patch]
      : [new Set(change.issue_ids), { staged: change.staged }];
  return issues.map((issue) => (ids.has(issue.id) ? { ...issue, ...patch } : issue));
}
