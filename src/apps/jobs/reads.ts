import { useQuery } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import type { JobsOverview, ListedRole } from './records.ts';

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

/** As the user has left it. Refetched at midnight, when other steps become due. */
export function useJobsOverview() {
  const params = { ...jobsDayParams(), date: useToday() };
  return useAsLeft(jobsQuery<JobsOverview>('/overview', params), overviewAsLeft, jobsApiBase);
}

const overviewAsLeft = (read: JobsOverview, { everywhere }: OnTheirWay) =>
  undecided(everywhere(read));

/** Without the roles that are being decided, as what is left to decide. */
function undecided(overview: JobsOverview): JobsOverview {
  const isLeft = ({ standing }: ListedRole) => standing === 'to_decide';
  const rolesIn = (groups: JobsOverview['to_decide']) => groups.flatMap(({ roles }) => roles);
  const decided = rolesIn(overview.to_decide).filter((role) => !isLeft(role)).length;
  if (decided === 0) return overview;
  const to_decide = overview.to_decide
    .map(({ company, roles }) => ({ company, roles: roles.filter(isLeft) }))
    .filter(({ roles }) => roles.length > 0);
  const companies = overview.to_decide.length - to_decide.length;
  return {
    ...overview,
    to_decide,
    to_decide_company_total: overview.to_decide_company_total - companies,
    to_decide_role_total: overview.to_decide_role_total - decided,
  };
}

export function useJobsSectionCounts() {
  const { data } = useJobsOverview();
  return { jobs: data?.to_decide_role_total, companies: data?.companies.all };
}
