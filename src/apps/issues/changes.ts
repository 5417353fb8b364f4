/** The optimistic changes, which are reverted if they fail: placement, the seven fields, order. */

import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useWrite, type WriteOptions } from '#/api/appData.ts';
import { createFailureView } from '#/api/failureView.ts';
import { serverPath } from '#/api/serverPath.ts';
import { changeNewest, issuesKey, sendIssues, showSaved } from './client.ts';
import { issuesUrl } from './collections.ts';
import type { Issue, IssueFields } from './records.ts';
import { type IssueMove, rankedAfterMove } from './tree.ts';

export const changesKey = ['issues', 'optimistic'];

/** While Issues is open, its own notice reports failures. */
export const changesFailureView = createFailureView(undefined);

export interface Staging {
  issue_ids: number[];
  staged: boolean;
  /** Allows finished cards to return to the board. */
  restore_closed?: true;
}

export function useStageIssues() {
  const cache = useQueryClient();
  const path = 'issues/stage';
  return useDrawnChange(
    (staging: Staging) => inTurn(cache, path, () => sendIssues(path, 'POST', staging)),
    (issues, { issue_ids, staged }) => {
      const ids = new Set(issue_ids);
      return issues.map((issue) => (ids.has(issue.id) ? { ...issue, staged } : issue));
    },
  );
}

export const useMoveIssue = () =>
  useDrawnChange(
    ({ issue, target, position }: IssueMove) =>
      sendIssues(serverPath`issues/${issue.id}/move`, 'POST', { target_id: target.id, position }),
    rankedAfterMove,
  );

export interface IssueUpdate {
  issue: Issue;
  patch: Partial<IssueFields>;
}

export function useUpdateIssue() {
  const cache = useQueryClient();
  return useDrawnChange(
    (update: IssueUpdate) => sendUpdate(cache, update),
    (issues, { issue, patch }) =>
      issues.map((other) => (other.id === issue.id ? { ...other, ...patch } : other)),
    (saved, { issue }) => showSaved(cache, issue, saved),
  );
}

export const sendUpdate = (cache: QueryClient, { issue, patch }: IssueUpdate): Promise<Issue> =>
  inTurn(cache, serverPath`issues/${issue.id}`, () =>
    changeNewest(issue)({ from: issue, to: { ...issue, ...patch } }),
  );

/** Waits for earlier writes to the path. The optimistic update doesn't wait, so it has no scope itself. */
const inTurn = <Answered>(cache: QueryClient, path: string, send: () => Promise<Answered>) =>
  cache
    .getMutationCache()
    .build(cache, { mutationFn: send, scope: { id: issuesUrl(path) } })
    .execute(undefined);

/** `patch` returns the same issues in the same order, with copies of the changed ones. */
function useDrawnChange<Sent, Answered>(
  send: (sent: Sent) => Promise<Answered>,
  patch: (issues: Issue[], sent: Sent) => Issue[],
  store?: WriteOptions<Sent, Answered>['store'],
) {
  const cache = useQueryClient();
  const request = async (sent: Sent) => {
    // A response to a request sent before this change must not overwrite it.
    await cache.cancelQueries({ queryKey: issuesKey });
    const drawn = cache
      .getQueriesData<Issue[]>({ queryKey: [...issuesKey, 'collection'] })
      .flatMap(([key, before]) => (before ? { key, before, after: patch(before, sent) } : []));
    for (const { key, after } of drawn) cache.setQueryData(key, after);
    try {
      return await send(sent);
    } catch (failure) {
      for (const { key, before, after } of drawn) {
        cache.setQueryData<Issue[]>(key, (now) => now && takenBack(now, before, after));
      }
      throw failure;
    }
  };
  return useWrite(request, {
    changes: issuesKey,
    store,
    // While other changes are pending, refetched lists would lack them. The last one refetches.
    spares: ([, kind]) =>
      kind === 'collection' && cache.isMutating({ mutationKey: changesKey }) > 1,
    mutationKey: changesKey,
    rereadsAfterFailure: true,
    waitsForReads: false,
    failureView: changesFailureView,
    failedAfterLeaving: () => ({ message: 'Could not save a change in Issues.' }),
  });
}

/** Reverts one change in the current list. Other changes made since are kept. */
export function takenBack(now: Issue[], before: Issue[], after: Issue[]): Issue[] {
  const changed = new Map(
    before.flatMap((old, index) => {
      const made = after[index];
      return made && made !== old ? [[old.id, { old, made }] as const] : [];
    }),
  );
  return now.map((issue) => {
    const change = changed.get(issue.id);
    if (!change) return issue;
    const { old, made } = change;
    const fields = (Object.keys(made) as (keyof Issue)[]).filter(
      (field) => made[field] !== old[field] && issue[field] === made[field],
    );
    return { ...issue, ...Object.fromEntries(fields.map((field) => [field, old[field]])) };
  });
}
