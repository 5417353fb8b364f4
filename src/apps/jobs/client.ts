import { useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { requestData, useWrite, type WriteOptions } from '#/api/appData.ts';
import { longAnswerReader } from '#/api/longAnswer.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { readBytes } from '#/ui/files/serverBytes.ts';
import { uploadChatFile } from '#/ui/files/uploadChatFile.ts';
import { getJobs, jobsApiBase, jobsDayParams, useJobsQuery } from './reads.ts';
import {
  type CompaniesPage,
  type CompanyCatalogue,
  type CompanyFilters,
  type JobCompany,
  type JobEvent,
  type JobFlag,
  type JobRole,
  type JobRule,
  type JobsFindResult,
  type JobsProfile,
  type ListedRole,
  newestFirst,
  type RolesByStanding,
  type ShelfMoveRequest,
} from './records.ts';

const rolePath = (uuid: string) => serverPath`/jobs/${uuid}`;

export const useRole = (uuid: string) => useJobsQuery<JobRole>(rolePath(uuid));

/** Years of roles are megabytes: what Home or an earlier read has parsed is not parsed again. */
const readLongRoles = longAnswerReader<RolesByStanding>();
const readRoles = (signal: AbortSignal) =>
  readLongRoles({ url: `${jobsApiBase}/roles`, method: 'GET', signal });

export function useRolesByStanding() {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['jobs', user?.id, '/roles', {}],
    queryFn: ({ signal }) => readRoles(signal),
    enabled: user !== null,
  });
}

export const useFoundByName = (q: string, limit?: number) =>
  useJobsQuery<JobsFindResult>('/find', { ...jobsDayParams(), q, limit }, q !== '');

export const useRolesAtAddress = (url: string) =>
  useJobsQuery<{ page: { page_items: ListedRole[] } }>('/jobs', { ...jobsDayParams(), url });

export const useRoleCounts = () =>
  useJobsQuery<{ counts: { pending: number } }>('/jobs', jobsDayParams());

export function useRecentRoles() {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['jobs', user?.id, 'recent'],
    queryFn: async ({ signal }) => {
      const { groups } = await readRoles(signal);
      const roles = groups.flatMap((group) => group.roles);
      return newestFirst(roles, (role) => role.first_seen_on);
    },
    enabled: user !== null,
  });
}

export interface RoleAction {
  uuid: string;
  path: 'stage' | 'dismiss' | 'reopen' | 'close' | 'next-action/done' | 'next-action/snooze';
  /** Without one it happens today. */
  body?: object;
}

export function onToday() {
  const { date, tz } = jobsDayParams();
  return { on: date, tz };
}

/** A field that saves as it is left is on the server before the button that was pressed acts. */
const stageAndStep = 'jobs-stage-and-step';

export const useRoleAction = () =>
  useJobsWrite(
    ({ uuid, path, body = onToday() }: RoleAction) =>
      sendJobs(`${rolePath(uuid)}/${path}`, 'POST', body),
    {
      scope: stageAndStep,
      rereadsAfterFailure: true,
      failedAfterLeaving: () => ({ message: 'Could not save a change to a role.' }),
    },
  );

export const useSaveRoleNotes = (uuid: string) =>
  useJobsMutation<Pick<JobRole, 'notes'>>(rolePath(uuid));

export type ApplicationChange = Partial<
  Pick<JobRole, 'pass_reason' | 'next_action' | 'next_action_due' | 'next_action_time'>
>;
export const useChangeApplication = (uuid: string) =>
  useJobsMutation<ApplicationChange>(`${rolePath(uuid)}/application`, 'PATCH', {
    scope: stageAndStep,
  });

export type NewEvent = Pick<JobEvent, 'kind' | 'at' | 'body'> & Partial<JobEvent> & { tz: string };
export const useAddEvent = (uuid: string, onSaved: () => void) =>
  useJobsMutation<NewEvent>(`${rolePath(uuid)}/events`, 'POST', {
    onSaved,
    failedAfterLeaving: ({ body }) => ({
      message: 'Could not add the timeline entry.',
      text: body,
    }),
  });

export const useUploadCv = (uuid: string) =>
  useJobsWrite(
    async (file: File) => {
      const { id } = await uploadChatFile(file);
      await sendJobs(`${rolePath(uuid)}/files`, 'POST', { file_id: id, kind: 'cv', tailoring: [] });
    },
    { failedAfterLeaving: () => ({ message: 'Could not upload your CV.' }) },
  );

const companyPath = (uuid: string) => serverPath`/companies/${uuid}`;

/** Every company that matches. Nothing of an earlier filter is shown while it is read. */
export function useCompanyCatalogue(params: CompanyFilters = {}, enabled = true) {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['jobs', user?.id, 'catalogue', params],
    queryFn: ({ signal }) => readCatalogue(params, signal),
    enabled: enabled && user !== null,
  });
}

export async function readCatalogue(
  params: CompanyFilters,
  signal?: AbortSignal,
): Promise<CompanyCatalogue> {
  const read = (page: number) =>
    getJobs<CompaniesPage>('/companies', { ...params, page, size: 50 }, signal);
  const first = await read(0);
  const companies = [...first.page.page_items];
  for (let page = 1; companies.length < first.page.total; page += 1) {
    const { page_items } = (await read(page)).page;
    if (page_items.length === 0) throw new Error('The company list changed. Try again.');
    companies.push(...page_items);
  }
  return { ...first, companies };
}

export const useCompany = (uuid: string) => useJobsQuery<JobCompany>(companyPath(uuid));

/** Read once, outside the keys that writes make stale; so is the answer that there is none. */
export function useCompanyLogo(uuid: string, enabled: boolean) {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['jobs-company-logo', user?.id, uuid],
    queryFn: () => readBytes(`${jobsApiBase}${companyPath(uuid)}/logo`),
    enabled: ({ state }) => enabled && user !== null && uuid !== '' && state.status !== 'error',
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
  });
}

export type CompanyChange = Partial<Pick<JobCompany, 'shelf_why' | 'sector' | 'notes'>>;
export const useChangeCompany = (uuid: string) =>
  useJobsMutation<CompanyChange>(companyPath(uuid), 'PATCH', { scope: companyPath(uuid) });

export function useDeleteCompany(uuid: string, onSaved: () => void) {
  const deletes = ['jobs', useCurrentUser()?.id, companyPath(uuid)];
  return useJobsMutation(companyPath(uuid), 'DELETE', {
    scope: companyPath(uuid),
    deletes,
    onSaved,
  });
}

/** One of several moves in a row does not wait for the catalogue. */
export const useMoveCompanies = (options?: { waitsForReads: false }) =>
  useJobsMutation<ShelfMoveRequest>('/companies/shelf', 'PUT', {
    ...options,
    failedAfterLeaving: () => ({ message: 'Could not move companies.' }),
  });

export const useJobsProfile = () => useJobsQuery<JobsProfile>('/profile');

export function useChangeProfile() {
  const key = ['jobs', useCurrentUser()?.id, '/profile', {}];
  return useJobsMutation<Partial<JobsProfile>>('/profile', 'PUT', {
    // Should reading it again fail, the next change of the places still builds on this one.
    store: (_answer, sent, cache) =>
      cache.setQueryData<JobsProfile>(key, (profile) => profile && { ...profile, ...sent }),
  });
}

export const useKeepCorrection = (onSaved: (sent: { text: string }) => void) =>
  useJobsMutation<{ text: string; said_on: string }>('/profile/corrections', 'POST', {
    onSaved,
    failedAfterLeaving: ({ text }) => ({ message: 'Could not keep the correction.', text }),
  });

export const useRemoveCorrection = (uuid: string) =>
  useJobsMutation(serverPath`/profile/corrections/${uuid}`, 'DELETE');

/** The two lists that the user keeps in an order of their own. */
interface Lists {
  flags: JobFlag;
  rules: JobRule;
}
export type ListName = keyof Lists;

export const useFlags = () => useJobsQuery<JobFlag[]>('/flags');
export const useRules = (enabled = true) => useJobsQuery<JobRule[]>('/rules', {}, enabled);

export const useAddEntry = <List extends ListName>(list: List, onAdded: (uuid: string) => void) =>
  useJobsWrite(
    (data: Pick<Lists[List], 'name' | 'looks_for' | 'kind'>) =>
      requestData<Lists[List]>({ url: `${jobsApiBase}/${list}`, method: 'POST', data }),
    {
      onSaved: (_sent, { uuid }) => onAdded(uuid),
      failedAfterLeaving: ({ name, looks_for }) => ({
        message: `Could not add “${name}”.`,
        text: looks_for,
      }),
    },
  );

export const useChangeEntry = <List extends ListName>(list: List, uuid: string) =>
  useJobsMutation<Partial<Lists[List]>>(serverPath`/${list}/${uuid}`, 'PATCH', {
    scope: `jobs-${list}`,
  });

export const useRemoveEntry = (list: ListName, onSaved: () => void) =>
  useJobsWrite((uuid: string) => sendJobs(serverPath`/${list}/${uuid}`, 'DELETE'), {
    scope: `jobs-${list}`,
    onSaved,
  });

export const useSaveOrder = (list: ListName) =>
  useJobsMutation<{ uuids: string[] }>(`/${list}/order`, 'PUT', { scope: `jobs-${list}` });

type Method = 'POST' | 'PUT' | 'PATCH' | 'DELETE';
type Options<Sent, Answered = unknown> = Omit<WriteOptions<Sent, Answered>, 'changes'>;

const sendJobs = (path: string, method: Method, data?: unknown): Promise<unknown> =>
  apiRequest({ url: jobsApiBase + path, method, data });

const useJobsMutation = <Sent = void>(
  path: string,
  method: Method = 'PATCH',
  options?: Options<Sent>,
) => useJobsWrite((body: Sent) => sendJobs(path, method, body), options);

const useJobsWrite = <Sent, Answered>(
  request: (sent: Sent) => Promise<Answered>,
  options?: Options<Sent, Answered>,
) => useWrite(request, { changes: ['jobs'], ...options });
