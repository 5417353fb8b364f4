/** The changes that show at once and go back when they fail: placement, the seven fields, order. */

import {
  type MutationOptions,
  type QueryClient,
  type QueryKey,
  useMutation,
  useQueryClient,
} from '@tanstack/react-query';
import { useState } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { useIsShown, type WriteOptions } from '#/api/appData.ts';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { createFailureView } from '#/api/failureView.ts';
import { serverPath } from '#/api/serverPath.ts';
import { rememberUser, useCurrentUser } from '#/api/tokens.ts';
import { failedChangeText, identifierPath, issueKey, issuesKey, sendIssues } from './client.ts';
import { getIssues, issuesUrl, readCollection } from './collections.ts';
import { type Issue, type IssueFields, issueWriteBody, type ShownIssue } from './records.ts';
import { type IssueMove, rankedAfterMove } from './tree.ts';

export const optimisticKey = ['issues', 'optimistic'];

export interface Staging {
  issue_ids: number[];
  staged: boolean;
  /** Lets finished cards back onto the board. */
  restore_closed?: true;
}

export const useStageIssues = () =>
  useOptimisticIssuesMutation({
    scope: 'issues/stage',
    send: (staging: Staging) => sendIssues('issues/stage', 'POST', staging),
    patch: (issues, { issue_ids, staged }) => {
      const ids = new Set(issue_ids);
      return issues.map((issue) => (ids.has(issue.id) ? { ...issue, staged } : issue));
    },
  });

export const useMoveIssue = () =>
  useOptimisticIssuesMutation({
    send: ({ issue, target, position }: IssueMove) =>
      sendIssues(serverPath`issues/${issue.id}/move`, 'POST', { target_id: target.id, position }),
    patch: rankedAfterMove,
  });

export interface IssueUpdate {
  issue: Issue;
  patch: Partial<IssueFields>;
}

/** With `failedAfterLeaving` the shell keeps what was typed, should its editor be gone by then. */
export function useUpdateIssue(failedAfterLeaving?: FailureOf<IssueUpdate>) {
  const cache = useQueryClient();
  const userId = useCurrentUser()?.id;
  return useOptimisticIssuesMutation({
    failedAfterLeaving,
    send: async (update: IssueUpdate) => {
      const saved = await sendUpdate(cache, update);
      // The page shows it without waiting for its read, also under a new identifier.
      const shown = cache.getQueryData<ShownIssue>(issueKey(userId, update.issue.identifier));
      if (shown) cache.setQueryData(issueKey(userId, saved.identifier), { ...shown, ...saved });
      return saved;
    },
    patch: (issues, { issue, patch }) =>
      issues.map((other) => (other.id === issue.id ? { ...other, ...patch } : other)),
  });
}

/**
 * All seven fields travel, and the copy on view may be minutes old: so each change of an issue waits
 * for its turn and is laid over what the server holds then.
 */
export function sendUpdate(cache: QueryClient, { issue, patch }: IssueUpdate): Promise<Issue> {
  const path = serverPath`issues/${issue.id}`;
  const mutationFn = async () =>
    sendIssues<Issue>(path, 'PUT', issueWriteBody(await readAgain(issue), patch));
  return cache
    .getMutationCache()
    .build(cache, { mutationFn, scope: { id: issuesUrl(path) } })
    .execute(undefined);
}

async function readAgain({ id, identifier }: Issue): Promise<Issue> {
  const read = await getIssues<Issue>(identifierPath(identifier)).catch((error) => {
    if (!(error instanceof ApiError && error.status === 404)) throw error;
  });
  if (read?.id === id) return read;
  // Its identifier has changed meanwhile.
  const moved = (await readCollection('')).find((issue) => issue.id === id);
  if (!moved) throw new Error('This issue no longer exists.');
  return moved;
}

type FailureOf<Sent> = WriteOptions<Sent>['failedAfterLeaving'];

interface OptimisticChange<Sent, Answered> {
  scope?: string;
  send: (sent: Sent) => Promise<Answered>;
  /** Gives the same issues in the same order, the changed ones as copies. */
  patch: (issues: Issue[], sent: Sent) => Issue[];
  failedAfterLeaving?: FailureOf<Sent>;
}

function useOptimisticIssuesMutation<Sent, Answered>(change: OptimisticChange<Sent, Answered>) {
  const cache = useQueryClient();
  const isShown = useIsShown();
  const [failureView] = useState(() => createFailureView(undefined));
  const options = optimisticOptions(cache, change);
  const mutation = useMutation({
    ...options,
    meta: { tellsShell: Boolean(change.failedAfterLeaving) },
    onError: (error, sent, begun) => {
      options.onError(error, sent, begun);
      if (!change.failedAfterLeaving || !begun || failureView.isSaid(isShown)) return;
      reportFailedSave({
        message: failedChangeText,
        ...change.failedAfterLeaving(sent),
        error,
        retry: () => cache.getMutationCache().build(cache, options).execute(sent),
        isSameUser: begun.isSameUser,
      });
    },
  });
  return { ...mutation, failureView };
}

/** The user has left Issues: should a change that is still on its way fail, the shell says so. */
export function leaveChangesToShell(cache: QueryClient, isSameUser: () => boolean): void {
  const changes = cache.getMutationCache();
  for (const change of changes.findAll({ mutationKey: optimisticKey, status: 'pending' })) {
    if (change.meta?.tellsShell) continue;
    const retry = () => changes.build(cache, change.options).execute(change.state.variables);
    change.continue().catch((error) => {
      reportFailedSave({ message: failedChangeText, error, retry, isSameUser });
    });
  }
}

interface Begun {
  patched: { key: QueryKey; before: Issue[]; after: Issue[] }[];
  isSameUser: () => boolean;
}

function optimisticOptions<Sent, Answered>(
  cache: QueryClient,
  change: OptimisticChange<Sent, Answered>,
) {
  return {
    mutationKey: optimisticKey,
    mutationFn: (sent: Sent) => change.send(sent),
    ...(change.scope && { scope: { id: change.scope } }),
    onMutate: async (sent) => {
      const isSameUser = rememberUser();
      // No answer that left the server before this change may be drawn over it.
      await cache.cancelQueries({ queryKey: issuesKey });
      const patched = cache
        .getQueriesData<Issue[]>({ queryKey: ['issues', 'collection'] })
        .flatMap(([key, before]) =>
          before ? { key, before, after: change.patch(before, sent) } : [],
        );
      for (const { key, after } of patched) cache.setQueryData(key, after);
      return { patched, isSameUser };
    },
    onError: (_error, _sent, begun) => {
      if (!begun?.isSameUser()) return;
      for (const { key, before, after } of begun.patched) {
        cache.setQueryData<Issue[]>(key, (now) => now && takenBack(now, before, after));
      }
    },
    onSettled: () => {
      // The lists would come back without what is still on its way: the last change reads them.
      const isLast = cache.isMutating({ mutationKey: optimisticKey }) <= 1;
      void cache.invalidateQueries({
        queryKey: issuesKey,
        predicate: ({ queryKey }) => isLast || queryKey[1] !== 'collection',
      });
    },
  } satisfies MutationOptions<Answered, Error, Sent, Begun>;
}

/** The list as it is now without one change; what other changes did since stays. */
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
