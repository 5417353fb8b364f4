import { keepPreviousData, type QueryClient, useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { requestData, requestDeletion, useWrite, type WriteOptions } from '#/api/appData.ts';
import { useFailureText } from '#/api/failureView.ts';
import { longAnswerReader } from '#/api/longAnswer.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { onNewest, readOneOf } from '#/api/newest.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { readBytes } from '#/ui/files/serverBytes.ts';
import { uploadChatFile } from '#/ui/files/uploadChatFile.ts';
import { getJobs, jobsApiBase, jobsDayParams, jobsQuery, useJobsQuery } from './reads.ts';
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

/** Years of roles are megabytes, so an answer that was parsed before, by Home for example, is reused. */
const readLongRoles = longAnswerReader<RolesByStanding>();
const readRoles = (signal: AbortSignal) =>
  readLongRoles({ url: `${jobsApiBase}/roles`, method: 'GET', signal });

export const useRolesByStanding = () =>
  useQuery(
    userQuery(
      (user) => ['jobs', user, '/roles', {}],
      ({ signal }) => readRoles(signal),
    ),
  );

export const useFoundByName = (q: string, limit?: number) =>
  useJobsQuery<JobsFindResult>('/find', { ...jobsDayParams(), q, limit }, q !== '');

export const useRolesAtAddress = (url: string) =>
  useJobsQuery<{ page: { page_items: ListedRole[] } }>('/jobs', { ...jobsDayParams(), url });

export const useRoleCounts = () =>
  useJobsQuery<{ counts: { pending: number } }>('/jobs', jobsDayParams());

export const useRecentRoles = () =>
  useQuery(
    userQuery(
      (user) => ['jobs', user, 'recent'],
      async ({ signal }) => {
        const { groups } = await readRoles(signal);
        const roles = groups.flatMap((group) => group.roles);
        return newestFirst(roles, (role) => role.first_seen_on);
      },
    ),
  );

export interface RoleAction {
  uuid: string;
  path: 'stage' | 'dismiss' | 'reopen' | 'close' | 'next-action/done' | 'next-action/snooze';
  /** Defaults to today's date. */
  body?: object;
}

export function onToday() {
  const { date, tz } = jobsDayParams();
  return { on: date, tz };
}

/** A shared scope: a field that saves on blur reaches the server before the action of the pressed button. */
const stageAndStep = 'jobs-stage-and-step';

export function useRoleAction() {
  /** Sending a step twice would postpone it twice. If the role has changed, the first request succeeded. */
  const after = ({ uuid }: RoleAction) =>
    madeIn(jobsQuery<JobRole>(rolePath(uuid)), (role) => {
      const { stage, closed_reason, next_action, next_action_due } = role;
      return [{ id: JSON.stringify([stage, closed_reason, next_action, next_action_due]) }];
    });
  // Fetched before the action too, or an older change made elsewhere would be mistaken for this one.
  const read = (cache: QueryClient, action: RoleAction) => after(action).read(cache, action);
  return useJobsWrite(
    ({ uuid, path, body = onToday() }: RoleAction) =>
      sendJobs(`${rolePath(uuid)}/${path}`, 'POST', body),
    {
      scope: stageAndStep,
      madeIn: { name: stageAndStep, known: read, read },
      rereadsAfterFailure: true,
      failedAfterLeaving: () => ({ message: 'Could not save a change to a role.' }),
    },
  );
}

/** Saves a long text without silently overwriting a change that was made elsewhere. */
function useSaveText<Field extends string>(
  path: string,
  field: Field,
  method: Method = 'PATCH',
  read = () => getJobs<Record<Field, string>>(path),
) {
  type Text = Record<Field, string>;
  const save = onNewest<Text, unknown>({
    read: async () => ({ [field]: (await read())[field] }) as Text,
    put: (text) => sendJobs(path, method, text),
    texts: [field],
  });
  const saving = useJobsWrite(save, { scope: path });
  // The field shows why it failed.
  useFailureText(saving, 'Could not save your last change.');
  return {
    ...saving,
    /** For an `AutosaveField`. */
    save: (text: string, from: string) =>
      saving.mutateAsync({ from: { [field]: from } as Text, to: { [field]: text } as Text }),
  };
}

export const useSaveRoleNotes = (uuid: string) => useSaveText(rolePath(uuid), 'notes');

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
    madeIn: madeIn(jobsQuery<JobRole>(rolePath(uuid)), ({ events }, { kind, body }) =>
      events.filter((event) => event.kind === kind && event.body === body),
    ),
    onSaved,
    failedAfterLeaving: ({ body }) => ({ text: body }),
  });

export const useUploadCv = (uuid: string) =>
  useJobsWrite(
    async (file: File): Promise<unknown> => {
      const { id } = await uploadChatFile(file);
      const cv = { file_id: id, kind: 'cv', tailoring: [] };
      return sendJobs(`${rolePath(uuid)}/files`, 'POST', cv);
    },
    {
      madeIn: madeIn(
        jobsQuery<JobRole>(rolePath(uuid)),
        ({ files }, { name }) => files.filter((file) => file.name === name),
        // A corrected CV often has the same name as the previous one.
        ({ name, size, lastModified }) => [name, size, lastModified],
      ),
    },
  );

const companyPath = (uuid: string) => serverPath`/companies/${uuid}`;

/** All matching companies. Until they have loaded, it has those of the earlier filter. */
export const useCompanyCatalogue = (params: CompanyFilters = {}, enabled?: boolean) =>
  useQuery({
    ...userQuery(
      (user) => ['jobs', user, 'catalogue', params],
      ({ signal }) => readCatalogue(params, signal),
      enabled,
    ),
    placeholderData: keepPreviousData,
  });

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

/** Fetched only once, with a key that no write invalidates, even if there is no logo. */
export function useCompanyLogo(uuid: string, enabled: boolean) {
  const logo = userQuery(
    (user) => ['jobs-company-logo', user, uuid],
    () => readBytes(`${jobsApiBase}${companyPath(uuid)}/logo`),
    enabled && uuid !== '',
  );
  return useQuery({
    ...logo,
    enabled: ({ state }) => logo.enabled === true && state.status !== 'error',
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
  });
}

export type CompanyChange = Partial<Pick<JobCompany, 'shelf_why' | 'sector'>>;
export const useChangeCompany = (uuid: string) =>
  useJobsMutation<CompanyChange>(companyPath(uuid), 'PATCH', { scope: companyPath(uuid) });

export const useSaveCompanyNotes = (uuid: string) => useSaveText(companyPath(uuid), 'notes');

export const useDeleteCompany = (uuid: string, onSaved: () => void) =>
  useJobsMutation(companyPath(uuid), 'DELETE', {
    scope: companyPath(uuid),
    deletes: jobsQuery(companyPath(uuid)).queryKey,
    onSaved,
  });

/** With several moves in a row, none has to wait for the catalogue. */
export const useMoveCompanies = (options?: { waitsForReads: false }) =>
  useJobsMutation<ShelfMoveRequest>('/companies/shelf', 'PUT', {
    ...options,
    failedAfterLeaving: () => ({ message: 'Could not move companies.' }),
  });

export const useJobsProfile = () => useJobsQuery<JobsProfile>('/profile');

export const useChangeProfile = () => useJobsMutation<Partial<JobsProfile>>('/profile', 'PUT');

export const useSaveProfileText = (field: 'summary' | 'about_md') =>
  useSaveText('/profile', field, 'PUT');

/** The list is sent whole, so each change is applied to the server's latest version. */
export function useChangePlaces(profile: JobsProfile) {
  return useQuickChanges(profile, {
    key: jobsQuery('/profile').queryKey,
    whole: {
      read: () => getJobs<JobsProfile>('/profile'),
      put: async ({ places }, read) => {
        await sendJobs('/profile', 'PUT', { places });
        return { ...read, places };
      },
    },
    changes: ['jobs'],
  });
}

interface NewCorrection {
  text: string;
  said_on: string;
}

export const useKeepCorrection = (onSaved: (sent: NewCorrection) => void) =>
  useJobsMutation<NewCorrection>('/profile/corrections', 'POST', {
    madeIn: madeIn(jobsQuery<JobsProfile>('/profile'), ({ corrections }, { text }) =>
      corrections.filter((correction) => correction.text === text),
    ),
    onSaved,
    failedAfterLeaving: ({ text }) => ({ text }),
  });

export const useRemoveCorrection = (uuid: string) =>
  useJobsMutation(serverPath`/profile/corrections/${uuid}`, 'DELETE');

/** The two lists that the user can reorder. */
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
      madeIn: madeIn(jobsQuery<Lists[List][]>(`/${list}`), (entries, { name }) =>
        entries.filter((entry) => entry.name === name),
      ),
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

export const useSaveLooksFor = (list: ListName, uuid: string) =>
  useSaveText(serverPath`/${list}/${uuid}`, 'looks_for', 'PATCH', () =>
    readOneOf<Lists[ListName]>(`${jobsApiBase}/${list}`, uuid),
  );

export const useRemoveEntry = (list: ListName, onSaved: () => void) =>
  useJobsWrite((uuid: string) => sendJobs(serverPath`/${list}/${uuid}`, 'DELETE'), {
    scope: `jobs-${list}`,
    onSaved,
  });

export const useSaveOrder = (list: ListName) =>
  useJobsWrite(
    onNewest<{ uuids: string[] }, unknown>({
      read: async () => ({
        uuids: (await getJobs<Lists[ListName][]>(`/${list}`)).map(({ uuid }) => uuid),
      }),
      put: (order) => sendJobs(`/${list}/order`, 'PUT', order),
    }),
    { scope: `jobs-${list}` },
  );

type Method = 'POST' | 'PUT' | 'PATCH' | 'DELETE';
type Options<Sent, Answered = unknown> = Omit<WriteOptions<Sent, Answered>, 'changes'>;

const sendJobs = (path: string, method: Method, data?: unknown): Promise<unknown> =>
  method === 'DELETE'
    ? requestDeletion(jobsApiBase + path)
    : apiRequest({ url: jobsApiBase + path, method, data });

const useJobsMutation = <Sent = void>(
  path: string,
  method: Method = 'PATCH',
  options?: Options<Sent>,
) => useJobsWrite((body: Sent) => sendJobs(path, method, body), options);

const useJobsWrite = <Sent, Answered>(
  request: (sent: Sent) => Promise<Answered>,
  options?: Options<Sent, Answered>,
) => useWrite(request, { changes: ['jobs'], ...options });
