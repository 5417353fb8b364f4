/** Reads, and the writes that show once the server has answered. What shows at once is in changes.ts. */

import { type QueryClient, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { type Answer, apiRequest, type PagedResult } from '#/api/apiRequest.ts';
import { useWrite } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { getIssues, issuesUrl } from './collections.ts';
import type {
  DatedIssue,
  Issue,
  IssueActivity,
  IssuesOverview,
  NewIssue,
  ShownIssue,
} from './records.ts';

export const issuesKey = ['issues'];

type Method = 'POST' | 'PUT' | 'DELETE';

export async function sendIssues<T>(path: string, method: Method, body?: unknown): Promise<T> {
  const data = method === 'DELETE' ? undefined : body;
  const answer = await apiRequest<Answer<T> | undefined>({ url: issuesUrl(path), method, data });
  return answer?.data as T;
}

function useIssuesRead<T>(kind: string, of: string[], path: string, params?: object) {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['issues', kind, user?.id, ...of],
    queryFn: ({ signal }) => getIssues<T>(path, params, signal),
    enabled: user !== null,
  });
}

export const useIssuesResource = <T>(path: string) => useIssuesRead<T>('resource', [path], path);

export const identifierPath = (identifier: string) =>
  serverPath`issues/by-identifier/${identifier}`;

export const useIssueByIdentifier = (identifier: string) =>
  useIssuesResource<ShownIssue>(identifierPath(identifier));

/** Where the cache holds what the issue's own page has read. */
export const issueKey = (userId: string | undefined, identifier: string) => [
  'issues',
  'resource',
  userId,
  identifierPath(identifier),
];

const ofProject = (projectId: string) => ({ project_id: projectId || undefined });

export const useIssuesOverview = (projectId: string) =>
  useIssuesRead<IssuesOverview>('overview', [projectId], 'overview', ofProject(projectId));

export const useDatedIssues = (start: string, end: string, projectId = '') =>
  useIssuesRead<DatedIssue[]>('dated', [start, end, projectId], 'issues/dated', {
    start,
    end,
    ...ofProject(projectId),
  });

export const useIssuesToBook = (projectId = '') =>
  useIssuesRead<DatedIssue[]>('to-book', [projectId], 'issues/to-book', ofProject(projectId));

/** What happened to one issue, or to all; the newest first. */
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

/** Writes to one path go out in their order, and each reads all of Issues again. */
export const issuesWrite = (path: string) => ({
  changes: issuesKey,
  mutationKey: ['issues', 'write'],
  scope: issuesUrl(path),
  failedAfterLeaving: () => ({ message: failedChangeText }),
});

/** What the shell says of a change whose screen has gone. */
export const failedChangeText = 'Could not save a change in Issues.';

export const useIssuesWrite = <Sent = void, Answered = unknown>(
  path: string,
  method: Method,
  onDone?: (answer: Answered) => void,
) =>
  useWrite<Sent, Answered>((body) => sendIssues(path, method, body), {
    ...issuesWrite(path),
    onSaved: (_sent, answer) => onDone?.(answer),
  });

export const useCreateIssue = (onDone?: (created: Issue) => void) =>
  useWrite((issue: NewIssue) => sendIssues<Issue>('issues/', 'POST', issue), {
    ...issuesWrite('issues/'),
    failedAfterLeaving: ({ name, description }) => ({
      message: `Could not create the issue “${name}”.`,
      text: `${name}\n\n${description}`.trim(),
    }),
    onSaved: (_sent, created) => onDone?.(created),
  });

export const useTickIssue = (id: number) =>
  useIssuesWrite<{ done: boolean }>(serverPath`issues/${id}/tick`, 'POST');

/** Calls `tell` after every change of Issues that the server has taken, until the answer is called. */
export function followSavedChanges(cache: QueryClient, tell: () => void): () => void {
  return cache.getMutationCache().subscribe((event) => {
    const hasSucceeded = event.type === 'updated' && event.action.type === 'success';
    if (hasSucceeded && event.mutation.options.mutationKey?.[0] === 'issues') tell();
  });
}
