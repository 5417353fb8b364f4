/** The queries that the sidebar needs too. They are in the first script; the others are in client.ts. */

import { keepPreviousData, replaceEqualDeep, useQuery } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import type { PagedResult } from '#/api/apiRequest.ts';
import { readData } from '#/api/appData.ts';
import { type Addition, newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { drawn, usePendingChanges } from './drawing.ts';
import type { Issue, IssueProject, IssueSetup, IssueStatus, IssueType } from './records.ts';
import { isIssueClosed } from './statuses.ts';

/**
 * The query keys here start with this word, so that a save that names it as what it changes
 * reaches them all.
 */
export const issuesKey = ['issues'];

export const issuesUrl = (path: string) => `/api/v1/issues/api/${path}`;

export const getIssues = <T>(path: string, params?: object, signal?: AbortSignal) =>
  readData<T>(issuesUrl(path), signal, params);

export const useIssueSetup = () => useAsLeft(setupQuery(), setupAsLeft, issuesUrl(''));

/** A new row that is shown as it was sent. */
export const newRow = <Values>({ numericId: id, values }: Addition<Values>) => ({ ...values, id });

function setupAsLeft(read: IssueSetup, { list }: OnTheirWay): IssueSetup {
  const all = { made: newRow, inOrder: newLast } as const;
  const projects = list<IssueProject>(read.projects, { at: issuesUrl('projects'), ...all });
  const issueTypes = list<IssueType>(read.issueTypes, { at: issuesUrl('issue-types'), ...all });
  // Hands back the very object that was read if neither list was altered, so that whatever depends
  // on its identity isn't computed again.
  const isAsRead = projects === read.projects && issueTypes === read.issueTypes;
  return isAsRead ? read : { ...read, projects, issueTypes };
}

/**
 * `useTickIssue` also takes its key, to look up the statuses in the cache without a request.
 */
export const setupQuery = () =>
  userQuery(
    (user) => ['issues', 'setup', user],
    ({ signal }) => readSetup(signal),
  );

async function readSetup(signal: AbortSignal): Promise<IssueSetup> {
  // The three are requested together, and if one fails the whole read fails, so that a setup is
  // never stored with a part missing. Archived projects are asked for too.
  const [projects, statuses, issueTypes] = await Promise.all([
    getIssues<IssueProject[]>('projects/', { include_archived: true }, signal),
    getIssues<IssueStatus[]>('statuses/', {}, signal),
    getIssues<IssueType[]>('issue-types/', {}, signal),
  ]);
  return { projects, statuses, issueTypes };
}

/** All issues, or all issues of a project, with the changes that are on their way. */
export function useIssueCollection(projectId = '') {
  // `select` keeps its identity until the pending changes do, which spares applying them to the
  // whole list at every render. The cache itself keeps the issues without these changes.
  const changes = usePendingChanges();
  return useQuery({
    ...collectionQuery(projectId),
    select: useCallback((issues: Issue[]) => changes.reduce(drawn, issues), [changes]),
    // Choosing another project must not unmount the screen and its select.
    placeholderData: keepPreviousData,
  });
}

export const collectionQuery = (projectId = '') => ({
  ...userQuery(
    (user) => ['issues', 'collection', user, projectId],
    ({ signal }) => readCollection(projectId, signal),
  ),
  // Compares each new read with the cached one, so that a refetch that brings nothing new leaves
  // the cached list in place.
  structuralSharing: (before: unknown, after: unknown) =>
    keepUnchanged(before as Issue[] | undefined, after as Issue[]),
});

/** Replaces the library's structural sharing, which copies thousands of issues to compare them. */
export function keepUnchanged(before: Issue[] | undefined, after: Issue[]): Issue[] {
  if (!before) return after;
  // Looked up by id, so that an issue that moved within the list still keeps its old object.
  const known = new Map(before.map((issue) => [issue.id, issue]));
  const kept = after.map((issue) => {
    const old = known.get(issue.id);
    return old && isUnchanged(old, issue) ? old : issue;
  });
  // The length matters as well: if the last of three issues is gone, the other two still match by
  // position. If one of three has changed, the result is a new array with two old objects and a
  // new one.
  const isSame = kept.length === before.length && kept.every((issue, at) => issue === before[at]);
  return isSame ? before : kept;
}

function isUnchanged(old: Issue, issue: Issue): boolean {
  if (old === issue) return true;
  const fields = Object.keys(issue) as (keyof Issue)[];
  // The count of fields catches one that has disappeared. `replaceEqualDeep` returns its first
  // argument if both are equal in depth, so nested values such as `reminders` are compared by
  // content.
  return (
    fields.length === Object.keys(old).length &&
    fields.every((field) => replaceEqualDeep(old[field], issue[field]) === old[field])
  );
}

export async function readCollection(projectId: string, signal?: AbortSignal): Promise<Issue[]> {
  const query = { project_id: projectId || undefined, page_size: 100 };
  const read = (page: number) =>
    getIssues<PagedResult<Issue>>('issues/', { ...query, page }, signal);
  const first = await read(0);
  // Pages count from 0, and the first one tells the total: 250 issues need ceil(2.5) - 1 = 2 more,
  // pages 1 and 2. A total of 0 gives -1, which `Array.from` treats as no pages.
  const length = Math.ceil(first.total / query.page_size) - 1;
  // The results keep the order of the pages, whichever arrives first. One failed page fails the
  // whole read rather than leaving a gap in the list.
  const others = await Promise.all(Array.from({ length }, (_, index) => read(index + 1)));
  return [first, ...others].flatMap((page) => page.page_items);
}

export function useIssueSectionCounts(): { board?: number; backlog?: number } {
  const issues = useIssueCollection().data;
  const statuses = useIssueSetup().data?.statuses;
  return useMemo(() => {
    // Until both reads are there the counts are missing, not 0, so that loading can be told from
    // an empty board.
    if (!issues || !statuses) return {};
    const open = issues.filter((issue) => !isIssueClosed(issue, statuses));
    const board = open.filter((issue) => issue.staged).length;
    // Closed issues count in neither: 12 open ones with 5 staged give a board of 5 and a backlog
    // of 7.
    return { board, backlog: open.length - board };
  }, [issues, statuses]);
}
