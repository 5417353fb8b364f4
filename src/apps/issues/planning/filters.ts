/** The filters are kept only in the address. */

import { type Issue, type IssueProject, matchesSearch, offeredProjects } from '../records.ts';

/**
 * Empty parts are dropped, so "2,,9" gives ['2', '9'], and a missing parameter gives an empty list
 * instead of [''].
 */
export const listIn = (params: URLSearchParams, key: string): string[] =>
  (params.get(key) ?? '').split(',').filter(Boolean);

function filtersIn(params: URLSearchParams) {
  return {
    search: (params.get('search') ?? '').trim(),
    types: listIn(params, 'type'),
    priorities: listIn(params, 'priority'),
    status: params.get('status') ?? '',
  };
}

/**
 * Works on text and lists alike, since both have a length. A search of spaces is trimmed to '' and
 * doesn't count.
 */
export const isFiltering = (params: URLSearchParams): boolean =>
  Object.values(filtersIn(params)).some((filter) => filter.length > 0);

/**
 * Values within one filter are alternatives, while the filters must all match. Without filters the
 * same array is returned, not a copy.
 */
export function filterIssues(issues: Issue[], params: URLSearchParams): Issue[] {
  if (!isFiltering(params)) return issues;
  const { search, types, priorities, status } = filtersIn(params);
  return issues.filter(
    (issue) =>
      (!types.length || types.includes(String(issue.issue_type_id))) &&
      (!priorities.length || priorities.includes(issue.priority)) &&
      (!status || status === String(issue.status_id)) &&
      matchesSearch(issue, search),
  );
}

/**
 * Returns new parameters and leaves the query as it was. An empty value removes its key, and
 * 'reset' ignores the value.
 */
export function changedParams(query: string, key: string, value = ''): URLSearchParams {
  const params = new URLSearchParams(query);
  if (key === 'reset') {
    for (const filter of ['priority', 'type', 'status', 'search']) params.delete(filter);
  } else if (value) params.set(key, value);
  else params.delete(key);
  return params;
}

/** A parameter that matches no project is ignored. */
export const projectNamed = (parameter: string, projects: IssueProject[]) =>
  projects.find(({ id }) => String(id) === parameter);

/**
 * `chosenId` keeps that project among the options even if it is archived.
 */
export const projectOptions = (projects: IssueProject[], chosenId?: number) =>
  offeredProjects(projects, chosenId).map(({ id, name }) => ({ value: String(id), label: name }));
