/** Queries, and the saves that show once the server has answered. Those that show at once are in changes.ts. */

import {
  type InfiniteData,
  type QueryClient,
  type QueryFilters,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { unlessGone } from '#/api/ApiError.ts';
import type { PagedResult } from '#/api/apiRequest.ts';
import { appSave } from '#/api/appSave.ts';
import { create, createRecord, recordSender, remove } from '#/api/calls.ts';
import { hashOf, isSame } from '#/api/isSame.ts';
import type { Edit } from '#/api/merging.ts';
import {
  askOnce,
  attempt,
  drawnAs,
  listedIn,
  type Memory,
  sender,
  setting,
} from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  collectionQuery,
  getIssues,
  issuesKey,
  issuesUrl,
  readCollection,
  setupQuery,
} from './collections.ts';
import { drawn, type IssueChange, usePendingChanges, withFields } from './drawing.ts';
import {
  type DatedIssue,
  type Issue,
  type IssueActivity,
  type IssueFields,
  type IssueRef,
  type IssuesOverview,
  issueWriteBody,
  type NewIssue,
  type ShownIssue,
  statusTitled,
} from './records.ts';
import { issueWithId } from './tree.ts';

const issuesQuery = <T>(kind: string, of: string[], path: string, params?: object) =>
  userQuery(
    (user) => ['issues', kind, user, ...of],
    ({ signal }) => getIssues<T>(path, params, signal),
  );

export const resourceQuery = <T>(path: string) => issuesQuery<T>('resource', [path], path);

const byIdentifier = 'issues/by-identifier/';
const issueLists: unknown[] = ['collection', 'dated', 'to-book'];

export const identifierPath = (identifier: string) => byIdentifier + serverPath`${identifier}`;

/** What an issue's own page reads. */
const issueQuery = (identifier: string) => resourceQuery<ShownIssue>(identifierPath(identifier));

export const useIssueByIdentifier = (identifier: string) => useQuery(issueQuery(identifier));

const ofProject = (projectId: string) => ({ project_id: projectId || undefined });

export const useIssuesOverview = (projectId: string) =>
  useQuery(issuesQuery<IssuesOverview>('overview', [projectId], 'overview', ofProject(projectId)));

export const useDatedIssues = (start: string, end: string, projectId = '') =>
  useEntries('dated', [start, end, projectId], { start, end, ...ofProject(projectId) });

export const useIssuesToBook = (projectId = '') =>
  useEntries('to-book', [projectId], ofProject(projectId));

/** Entries of the calendar as the user has left them. */
function useEntries(kind: 'dated' | 'to-book', of: string[], params: object) {
  const changes = usePendingChanges();
  return useQuery({
    ...issuesQuery<DatedIssue[]>(kind, of, `issues/${kind}`, params),
    select: useCallback((read: DatedIssue[]) => changes.reduce(withFields, read), [changes]),
  });
}

export type ReadActivity = InfiniteData<PagedResult<IssueActivity>, number>;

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

/** Each save refetches all of Issues. */
export const useIssuesSave = appSave({ changes: issuesKey, mutationKey: ['issues', 'write'] });

/** Adds an entry to the list at `path`. `shown` gives the sent values as the list shows them, if it differs. */
export const useAddTo = <Sent extends object, Answered = unknown>(
  path: string,
  options: SaveOptions<Sent, Answered> = {},
  shown?: (sent: Sent) => object,
) =>
  useIssuesSave(
    (data: Sent) =>
      listedIn(
        resourceQuery(path),
        create<Answered>({ url: issuesUrl(path), data, shown: shown?.(data) }),
      ),
    options,
  );

export const useRemove = (path: string, options?: SaveOptions) =>
  useIssuesSave(() => remove(issuesUrl(path)), { source: `remove ${path}`, ...options });

/** Creates an issue inside a sender. */
export function createIssue(data: NewIssue, memory: Memory): Promise<Issue> {
  const earlier = memory.unanswered as { data: NewIssue } | undefined;
  // Its date and its place on the board are changed elsewhere.
  const hasSameRest = isSame({ ...earlier?.data, ...issueWriteBody(data) }, data);
  return createRecord(
    {
      url: issuesUrl('issues/'),
      data,
      readList: () => readCollection(`${(earlier?.data ?? data).project_id}`),
      changedBy: hasSameRest ? 'PUT /api/v1/issues/api/issues/{id}' : undefined,
    },
    memory,
  );
}

const sendNewIssue = sender('issues/create', createIssue);

export const useCreateIssue = (options: SaveOptions<NewIssue, Issue>) =>
  useIssuesSave(
    (issue: NewIssue) =>
      drawnAs(listedIn(collectionQuery(), sendNewIssue(issue)), newIssues, issue),
    {
      // It is there, though the lists may not be read again. The screens choose those of their project.
      store: (made, _sent, cache) =>
        cache.setQueriesData<Issue[]>(
          { queryKey: [...issuesKey, 'collection'] },
          (issues) => issues && [...issues.filter(({ id }) => id !== made.id), made],
        ),
      ifFailed: ({ name }) => `Could not create the issue “${name}”.`,
      textOf: ({ name, description }) => `${name}\n\n${description}`.trim(),
      ...options,
    },
  );

/** New issues that are on their way, and not among these yet, as the lists draw them. */
export function useNewIssues(issues: Issue[] = none, project = ''): Issue[] {
  const { added } = useOnTheirWay(newIssues);
  return useMemo(() => {
    const additions = added<NewIssue>(newIssues, issues)
      .filter(({ values }) => !project || String(values.project_id) === project)
      .map(({ numericId: id, values, pressedAt }) => {
        const created_at = new Date(pressedAt).toISOString();
        const others = { id, rank: lastRank - id, created_at, updated_at: created_at };
        return { ...newIssue, ...values, ...others };
      });
    // The same list each time, so that the screens aren't drawn again.
    return additions.length > 0 ? additions : none;
  }, [added, issues, project]);
}

/** Where they are drawn. */
const newIssues = issuesUrl('issues/');

const none: Issue[] = [];

/** The server puts each new one last. */
const lastRank = 1e9;

const newIssue = {
  identifier: '',
  staged: false,
  closed_at: null,
  origin_id: null,
  scheduled_on: null,
  scheduled_time: null,
  rough_when: '',
  timezone: '',
  reminders: [],
  repeat: null,
};

/** Whatever changes issues that exist is sent in the order in which it was pressed. */
export const changesScope = issuesUrl('issues');

/** What a change of an issue is about, whichever address it is sent to. */
export const issueUrl = ({ id }: Pick<Issue, 'id'>) => issuesUrl(serverPath`issues/${id}`);

/** Changes some of an issue's seven fields. They are always sent together, with the latest of the others. */
export const changeIssue = recordSender(
  'issues/change',
  ({ id, identifier }: Edit<Partial<IssueFields>> & IssueRef) => ({
    read: () => readNewest({ id, identifier }),
    put: (issue) => ({ url: issueUrl({ id }), method: 'PUT', data: issueWriteBody(issue) }),
    texts: ['description'],
  }),
  { aboutOf: (issue) => issueUrl(issue) },
);

export async function readNewest({ id, identifier }: IssueRef): Promise<ShownIssue> {
  const read = await getIssues<ShownIssue>(identifierPath(identifier)).catch(unlessGone);
  if (read?.id === id) return read;
  // Its identifier has changed in the meantime: its activity has the new one.
  const path = serverPath`issues/${id}/activity`;
  const latest = { page: 0, page_size: 1 };
  const { page_items } = await getIssues<PagedResult<IssueActivity>>(path, latest);
  return getIssues(identifierPath(page_items[0]?.issue.identifier ?? String(id)));
}

/** Shows a saved change on the issue's page and in all lists, though they may not be read again. */
export function storeChange(cache: QueryClient, change: IssueChange): void {
  const left = (read: Issue[] | Issue | undefined) =>
    Array.isArray(read) ? drawn(read, change) : read && drawn([read], change)[0];
  const reads: QueryFilters = {
    queryKey: issuesKey,
    predicate: ({ queryKey: [, kind, , path], state: { data } }) =>
      (issueLists.includes(kind) || String(path).startsWith(byIdentifier)) &&
      left(data as Issue) !== data,
  };
  // One that was requested before this answer would bring the old one back.
  void cache.cancelQueries(reads);
  cache.setQueriesData<Issue[] | Issue>(reads, left);
}

/** The same for a saved issue: in another project it has a new identifier, and its page goes on under that. */
export function showSaved(cache: QueryClient, { id, identifier }: Issue, saved: Issue): void {
  storeChange(cache, { issue: { id }, patch: saved });
  const now = cache.getQueryData(issueQuery(identifier).queryKey);
  if (now) cache.setQueryData(issueQuery(saved.identifier).queryKey, now);
}

interface Tick {
  id: number;
  done: boolean;
  /** The issue as it was at the press, if it is among those that were read. */
  from: Pick<Issue, 'identifier' | 'status_id'> | undefined;
  /** The status that it will have: whoever chooses another one then has changed it themselves. */
  to: { status_id: number | undefined };
}

const tickIssue = sender(
  'issues/tick',
  async ({ id, done, from }: Tick, memory) => {
    if (memory.isFurther && from) {
      const { state, status_id } = await readNewest({ id, identifier: from.identifier });
      if ((state === 'done') === done) return undefined;
      const now = hashOf(['status_id', status_id]);
      if (status_id !== from.status_id) askOnce(memory, new Error(hasNewStatus), [now]);
    }
    return attempt(memory, { url: `${issueUrl({ id })}/tick`, method: 'POST', data: { done } });
  },
  (issue) => issueUrl(issue),
);

const hasNewStatus = 'Its status was changed somewhere else too. Save again to change it.';

export function useTickIssue(id: number) {
  const cache = useQueryClient();
  const { statuses = [] } = cache.getQueryData(setupQuery().queryKey) ?? {};
  const fieldsAfter = (done: boolean) => ({
    status_id: statusTitled(done ? 'Done' : 'To do', statuses)?.id,
  });
  return useIssuesSave(
    ({ done }: { done: boolean }) => {
      const issue = issueWithId(id, cache.getQueryData(collectionQuery().queryKey) ?? []);
      const from = issue && { identifier: issue.identifier, status_id: issue.status_id };
      const call = tickIssue({ id, done, from, to: fieldsAfter(done) });
      const shown = { state: done ? 'done' : 'ready' };
      return setting(drawnAs(call, call.about, shown), ['status_id']);
    },
    {
      scope: changesScope,
      source: `tick ${issueUrl({ id })}`,
      waitsForReads: false,
      // The lists may not be read again.
      store: (_answer, { done }) => storeChange(cache, { issue: { id }, patch: fieldsAfter(done) }),
    },
  );
}

/** Calls `tell` after every successful save in Issues, until the returned function is called. */
export function followSavedChanges(cache: QueryClient, tell: () => void): () => void {
  return cache.getMutationCache().subscribe((event) => {
    const hasSucceeded = event.type === 'updated' && event.action.type === 'success';
    if (hasSucceeded && event.mutation.options.mutationKey?.[0] === 'issues') tell();
  });
}
