import { useQuery } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { recordsAsLeft, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import type { JobsOverview } from './records.ts';

// The part of `client.ts` that the sidebar needs, so it is included in the first script.

export const jobsApiBase = '/api/v1/jobs';

export const jobsDayParams = () => ({ date: toIsoDate(), tz: deviceTimeZone() ?? 'UTC' });

/** Each value of a list is sent as a separate parameter. Empty texts are left out. */
export function getJobs<T>(path: string, params: object = {}, signal?: AbortSignal): Promise<T> {
  const query = new URLSearchParams();
  for (const [name, values] of Object.entries(params)) {
    for (const value of [values ?? []].flat()) if (value !== '') query.append(name, value);
  }
  return readData(`${jobsApiBase}${path}${query.size ? `?${query}` : ''}`, signal);
}

export const jobsQuery = <T>(path: string, params: object = {}, enabled?: boolean) =>
  userQuery(
    (user) => ['jobs', user, path, params],
    ({ signal }) => getJobs<T>(path, params, signal),
    enabled,
  );

export const useJobsQuery = <T>(path: string, params?: object, enabled?: boolean) =>
  useQuery(jobsQuery<T>(path, params, enabled));

/** Refetched at midnight, when other steps become due. */
export function useJobsOverview() {
  const params = { ...jobsDayParams(), date: useToday() };
  return useAsLeft(jobsQuery<JobsOverview>('/overview', params), recordsAsLeft, jobsApiBase);
}

export function useJobsSectionCounts() {
  const { data } = useJobsOverview();
  return { jobs: data?.to_decide_role_total, companies: data?.companies.all };
}
