/** Queries, and the writes that show once the server has answered. Optimistic ones are in changes.ts. */

import { type QueryClient, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import { type Answer, apiRequest, type PagedResult } from '#/api/apiRequest.ts';
import { requestDeletion, useWrite, type WriteOptions } from '#/api/appData.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import { collectionQuery, getIssues, issuesUrl, readCollection } from './collections.ts';
import {
  type DatedIssue,
  type Issue,
  type IssueActivity,
  type IssuesOverview,
  issueWriteBody,
  type NewIssue,
  type ShownIssue,
} from './records.ts';

export const issuesKey = ['issues'];

type Method = 'POST' | 'PUT' | 'DELETE';

export async function sendIssues<T>(path: string, method: Method, body?: unknown): Promise<T> {
  const url = issuesUrl(path);
  if (method === 'DELETE') return (await requestDeletion(url)) as T;
  const answer = await apiRequest<Answer<T> | undefined>({ url, method, data: body });
  return answer?.data as T;
}

const issuesQuery = <T>(kind: string, of: string[], path: string, params?: object) =>
  userQuery(
    (user) => ['issues', kind, user, ...of],
    ({ signal }) => getIssues<T>(path, params, signal),
  );

export const resourceQuery = <T>(path: string) => issuesQuery<T>('resource', [path], path);

export const useIssuesResource = <T>(path: string) => useQuery(resourceQuery<T>(path));

export const identifierPath = (identifier: string) =>
  serverPath`issues/by-identifier/${identifier}`;

export const useIssueByIdentifier = (identifier: string) =>
  useIssuesResource<ShownIssue>(identifierPath(identifier));

/** The cache key of the data that an issue's own page fetches. */
export const issueKey = (identifier: string) =>
  resourceQuery<ShownIssue>(identifierPath(identifier)).queryKey;

const ofProject = (projectId: string) => ({ project_id: projectId || undefined });

export const useIssuesOverview = (projectId: string) =>
  useQuery(issuesQuery<IssuesOverview>('overview', [projectId], 'overview', ofProject(projectId)));

export const useDatedIssues = (start: string, end: string, projectId = '') =>
  useQuery(
    issuesQuery<DatedIssue[]>('dated', [start, end, projectId], 'issues/dated', {
      start,
      end,
      ...ofProject(projectId),
    }),
  );

export const useIssuesToBook = (projectId = '') =>
  useQuery(
    issuesQuery<DatedIssue[]>('to-book', [projectId], 'issues/to-book', ofProject(projectId)),
  );

/** The activity of one issue or of all, the newest first. */
export function useIssueActivity(issueId: number | null, projectId = '') {
  const user = useCurrentUser();
  const path = issueId === null ? 'activity' : serverPath`issues/${issueId}/activity`;
  return useInfiniteQuery({
    queryKey: ['issues', 'activity', user?.id, issueId, projectId],
    queryFn: ({ pageParam: page, signal }) =>
      getIssues<PagedResult<IssueActivity>>(
        path,
        { page, page_size: 10, ...ofProject(projectId) },
        signal,
      ),
    initialPageParam: 0,
    getNextPageParam: ({ page, page_size, total }) =>
      (page + 1) * page_size < total ? page + 1 : undefined,
    enabled: user !== null,
  });
}

/** Writes to the same path are sent in order, and each refetches all of Issues. */
export const issuesWrite = (path: string) => ({
  changes: issuesKey,
  mutationKey: ['issues', 'write'],
  scope: issuesUrl(path),
});

export const useIssuesWrite = <Sent = void>(
  path: string,
  method: Method,
  options?: Omit<WriteOptions<Sent>, 'changes'>,
) => useWrite<Sent>((body) => sendIssues(path, method, body), { ...issuesWrite(path), ...options });

/**
 * Adds an entry to the list at `path`. `alike` finds entries in the list that match the sent one, so
 * that a lost response doesn't lead to a duplicate.
 */
export const useAddTo = <Sent, Listed>(
  path: string,
  alike: (listed: Listed, sent: Sent) => readonly unknown[],
  options?: Omit<WriteOptions<Sent>, 'changes'>,
) =>
  useIssuesWrite<Sent>(path, 'POST', {
    madeIn: madeIn(resourceQuery<Listed>(path), alike),
    ...options,
  });

export const useCreateIssue = (onDone?: (created: Issue) => void) =>
  useWrite((issue: NewIssue) => sendIssues<Issue>('issues/', 'POST', issue), {
    ...issuesWrite('issues/'),
    madeIn: madeIn(collectionQuery(), (issues, { name, project_id, parent_id }) =>
      issues.filter(
        (issue) =>
          issue.name === name && issue.project_id === project_id && issue.parent_id === parent_id,
      ),
    ),
    failedAfterLeaving: ({ name, description }) => ({
      message: `Could not create the issue “${name}”.`,
      text: `${name}\n\n${description}`.trim(),
    }),
    onSaved: (_sent, created) => onDone?.(created),
  });

/** Changes some of an issue's seven fields. They are always sent together, with the latest of the others. */
export const changeNewest = (issue: Issue) =>
  onNewest<Issue, Issue>({
    read: () => readNewest(issue),
    put: (newest) => sendIssues(serverPath`issues/${issue.id}`, 'PUT', issueWriteBody(newest)),
    texts: ['description'],
  });

export async function readNewest({ id, identifier }: Issue): Promise<Issue> {
  const read = await getIssues<Issue>(identifierPath(identifier)).catch((error) => {
    if (!(error instanceof ApiError && error.status === 404)) throw error;
  });
  if (read?.id === id) return read;
  // Its identifier has changed in the meantime.
  const moved = (await readCollection('')).find((issue) => issue.id === id);
  if (!moved) throw new Error('This issue no longer exists.');
  return moved;
}

/** Shows the saved issue on its page without waiting for a refetch, even under a new identifier. */
export function showSaved(cache: QueryClient, { identifier }: Issue, saved: Issue): void {
  const shown = cache.getQueryData(issueKey(identifier));
  if (shown) cache.setQueryData(issueKey(saved.identifier), { ...shown, ...saved });
}

export const useTickIssue = (id: number) =>
  useIssuesWrite<{ done: boolean }>(serverPath`issues/${id}/tick`, 'POST');

/** Calls `tell` after every successful write in Issues, until the returned function is called. */
export function followSavedChanges(cache: QueryClient, tell: () => void): () => void {
  return cache.getMutationCache().subscribe((event) => {
    const hasSucceeded = event.type === 'updated' && event.action.type === 'success';
    if (hasSucceeded && event.mutation.options.mutationKey?.[0] === 'issues') tell();
  });
}
