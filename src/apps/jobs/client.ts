import { hashKey, keepPreviousData, useQuery } from '@tanstack/react-query';
import { errorText, isHopeless, unlessGone } from '#/api/ApiError.ts';
import { readData } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { change, create, createRecord, recordSender, remove } from '#/api/calls.ts';
import { isSame } from '#/api/isSame.ts';
import { longAnswerReader } from '#/api/longAnswer.ts';
import { type Edit, merged, namesOf, pick } from '#/api/merging.ts';
import { isAlike } from '#/api/recognition.ts';
import { factsOf, useSaves } from '#/api/saves.ts';
import {
  askOnce,
  attempt,
  type Call,
  changeSender,
  drawnAs,
  isLeftAlone,
  listedIn,
  sender,
  setting,
} from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import {
  newLast,
  type OnTheirWay,
  recordsAsLeft,
  useAsLeft,
  useOnTheirWay,
} from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SavedForm, SaveOptions } from '#/api/useSave.ts';
import type { CompanyShelf } from '#/ui/app/reply.ts';
import { readBytes } from '#/ui/files/serverBytes.ts';
import { uploadChatFile } from '#/ui/files/uploadChatFile.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { getJobs, jobsApiBase, jobsDayParams, jobsQuery, useJobsQuery } from './reads.ts';
import {
  type CloseReason,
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
  type ListedCompany,
  type ListedRole,
  latestFile,
  newestFirst,
  type RoleFile,
  type RolesByStanding,
  type ShelfMoveRequest,
  type Stage,
} from './records.ts';

const at = (path: string) => jobsApiBase + path;
const rolePath = (uuid: string) => serverPath`/jobs/${uuid}`;

/** As the user has left it, with the files, and the entries of its timeline, that are on their way. */
export const useRole = (uuid: string) =>
  useAsLeft(jobsQuery<JobRole>(rolePath(uuid)), roleAsLeft, at(rolePath(uuid)));

function roleAsLeft(read: JobRole, { everywhere, list }: OnTheirWay): JobRole {
  const role = everywhere(read);
  const url = at(rolePath(role.uuid));
  const events = list<JobEvent, NewEvent>(role.events, {
    at: `${url}/events`,
    made: ({ id, values }) => ({ ...newEvent, ...values, uuid: id }),
    inOrder: newLast,
  });
  const newest = latestFile(role.files)?.created_at ?? '';
  const files = list<RoleFile, NewFile>(role.files, {
    at: `${url}/files`,
    made: ({ id, values, pressedAt }) => {
      const chosenAt = new Date(pressedAt).toISOString();
      return {
        ...{ ...values, uuid: id, file_id: '', made_by: 'you', tailoring: [] },
        // It is the newest, though an earlier one may have reached the server after it was chosen.
        created_at: [chosenAt, newest].sort().at(-1) ?? chosenAt,
      };
    },
  });
  return { ...role, events, files };
}

type NewFile = Pick<RoleFile, 'name' | 'file'>;

const newEvent = {
  round: null,
  scheduled_at: null,
  with_whom: null,
  undone: false,
  to_stage: null,
};

/** Years of roles are megabytes, so an answer that was parsed before, by Home for example, is reused. */
const readLongRoles = longAnswerReader<RolesByStanding>();
const readRoles = (signal: AbortSignal) =>
  readLongRoles({ url: at('/roles'), method: 'GET', signal });

export const useRolesByStanding = () =>
  useAsLeft(
    userQuery(
      (user) => ['jobs', user, '/roles', {}],
      ({ signal }) => readRoles(signal),
    ),
    recordsAsLeft,
    jobsApiBase,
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

/** A step of a role, such as moving it to the next stage. */
export interface RoleAction {
  role: ListedRole & Partial<JobRole>;
  path: 'stage' | 'dismiss' | 'reopen' | 'close' | 'next-action/done' | 'next-action/snooze';
  /** What the role shows afterwards: so a step whose answer was lost is not taken twice. */
  to: Partial<Pick<JobRole, 'stage' | 'closed_reason' | 'next_action' | 'next_action_due'>>;
  /** Defaults to today's date. */
  body?: object;
}

function onToday() {
  const { date, tz } = jobsDayParams();
  return { on: date, tz };
}

type ActionOn = RoleAction['role'];

export const moveTo = (role: ActionOn, stage: Stage): RoleAction => ({
  role,
  path: 'stage',
  to: { stage, closed_reason: null },
  body: { to_stage: stage, ...onToday() },
});
export const pass = (role: ActionOn): RoleAction => ({
  role,
  path: 'dismiss',
  to: { closed_reason: 'dismissed' },
});
export const close = (role: ActionOn, reason: CloseReason, on: string): RoleAction => ({
  role,
  path: 'close',
  to: { closed_reason: reason },
  body: { reason, ...onToday(), on },
});
export const reopen = (role: ActionOn): RoleAction => ({
  role,
  path: 'reopen',
  to: { closed_reason: null },
});

/** Whoever goes for a role has not passed it, and a next step that was chosen since is not done. */
const partsSet: Partial<Record<RoleAction['path'], string>> = {
  'next-action/done': 'next_action',
  'next-action/snooze': 'next_action_due',
};

const roleActions = ['jobs', 'role action'];

/**
 * Tells whether an action on a role is on its way, also while that waits for the network, or has changed it since it
 * was read as it is shown.
 */
export function useIsMoved(): (role: ActionOn) => boolean {
  const actions = useSaves(
    ({ options, state }) => state.status !== 'error' && isSame(options.mutationKey, roleActions),
  );
  return (shown) =>
    actions.some(({ state }) => {
      const { role } = state.variables as RoleAction;
      return state.status === 'success' ? role === shown : role.uuid === shown.uuid;
    });
}

interface RoleStep {
  url: string;
  role: string;
  data: object;
  /** What the user saw of it, and what it is to show. */
  from: { place: object };
  to: { place: object };
}

const changedSince = 'This role was changed since. Look at it before you try again.';

/** After a wait, the newest role tells whether there is anything left to do. */
const takeStep = sender(
  'jobs/role-step',
  async ({ url, role, data, from, to }: RoleStep, memory) => {
    const now = memory.isFurther && (await readData<object>(role));
    if (now && isAlike(now, to.place)) return;
    if (now && !isAlike(now, from.place)) askOnce(memory, new Error(changedSince));
    await attempt(memory, { url, method: 'POST', data });
    // Each stage has a next step of its own.
    const after = now && (await readData<object>(role).catch(() => now));
    if (after) memory.alsoSet = pick(after, namesOf({ from: now, to: after }));
  },
  ({ role }) => role,
);

export const useRoleAction = () =>
  useJobsSave(
    ({ role, path, to, body: data = onToday() }: RoleAction) => {
      const read = at(rolePath(role.uuid));
      // Only a list doesn't say the stage. After a step, the standing may still be the old one.
      const place = role.stage === undefined ? 'standing' : 'stage';
      const seen = pick(role, [place, ...Object.keys(to)]);
      // Also by their names: to a later change of these fields, this is no change from elsewhere.
      const from = { ...seen, place: seen };
      const after = { ...to, place: to };
      const call = takeStep({ url: `${read}/${path}`, role: read, data, from, to: after });
      // The role stays where it is, with its button pressed, until the server has moved it.
      return drawnAs(setting(call, [partsSet[path] ?? 'standing']), call.about, {});
    },
    {
      mutationKey: roleActions,
      // Its page may have been left: who comes back finds it moved, before it is read again.
      store: (_answer, { role, to }, cache) =>
        cache.setQueryData<JobRole>(
          jobsQuery(rolePath(role.uuid)).queryKey,
          // Only the server knows the day of the change.
          (read) => read && { ...read, ...to, stage_changed_at: null },
        ),
      ifFailed: ({ role }) => `Could not save a change to ${role.title}.`,
    },
  );

/** A stored record whose fields save themselves, for `AutosaveField`. */
export interface SelfSavingRecord<Fields extends object> {
  /** Names it among all records. */
  name: string;
  fields: Fields;
  callOf: (edit: Edit<Partial<Fields>>) => Call;
  /** By default, the record's path. */
  scope?: string;
}

/** One that changed elsewhere since is only overwritten if the user says so. */
const longTexts = ['notes', 'looks_for', 'summary', 'about_md'];

const storedAt = <Fields extends object>(
  path: string,
  fields: Fields,
  shownAt: { read?: string; id?: string } = {},
): SelfSavingRecord<Fields> => ({
  name: path,
  fields,
  callOf: (edit) =>
    change({ url: at(path), method: 'PATCH', texts: longTexts, ...shownAt, ...edit }),
});

export const storedRole = (role: JobRole) => storedAt(rolePath(role.uuid), role);

/** The fields that belong to the application for a role. */
export const storedApplication = (role: JobRole) =>
  storedAt(`${rolePath(role.uuid)}/application`, role, { read: at(rolePath(role.uuid)) });

export type NewEvent = Pick<JobEvent, 'kind' | 'at' | 'body'> & Partial<JobEvent> & { tz: string };
export const useAddEvent = (uuid: string, options: SaveOptions<NewEvent>) =>
  useAddTo(rolePath(uuid), 'events', {
    ifFailed: 'Could not add an entry to a timeline.',
    textOf: ({ body }) => body,
    ...options,
  });

const addCv = sender(
  'jobs/cv',
  async ({ role, file }: { role: string; file: File }, memory, once) => {
    const { id: file_id } = await once(file, () => uploadChatFile(file));
    const data = { file_id, kind: 'cv', tailoring: [] };
    const shown = { file_id };
    const listed = { url: role, part: 'files' };
    return createRecord({ url: `${role}/files`, data, listed, shown }, memory);
  },
  ({ role }) => `${role}/files`,
);

export const useUploadCv = (uuid: string) =>
  useJobsSave(
    (file: File) => {
      const call = addCv({ role: at(rolePath(uuid)), file });
      const drawn = drawnAs(call, call.about, { name: file.name, file });
      return listedIn(jobsQuery(rolePath(uuid)), drawn, 'files');
    },
    { ifFailed: ({ name }) => `Could not upload ${name}.` },
  );

const companyPath = (uuid: string) => serverPath`/companies/${uuid}`;

/**
 * All matching companies as the user has left them, on the shelves to which they are being moved. Until they have
 * loaded, it has those of the earlier filter.
 */
export function useCompanyCatalogue(params: CompanyFilters = {}, enabled?: boolean) {
  const { data, ...read } = useQuery({
    ...userQuery(
      (user) => ['jobs', user, 'catalogue', params],
      ({ signal }) => readCatalogue(params, signal),
      enabled,
    ),
    select: useOnTheirWay(at('/companies')).everywhere<CompanyCatalogue>,
    placeholderData: keepPreviousData,
  });
  const moved = useMovedCompanies();
  if (!data || !moved) return { ...read, data };
  const companies = data.companies.flatMap((company) => {
    const left = moved(company);
    const isGone = left !== company && params.shelf && !params.shelf.includes(left.shelf);
    return isGone ? [] : left;
  });
  return { ...read, data: { ...data, companies } };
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

export function useCompany(uuid: string) {
  const { data, ...read } = useJobsQuery<JobCompany>(companyPath(uuid));
  const moved = useMovedCompanies();
  return { ...read, data: data && moved ? moved(data) : data };
}

/** Fetched only once, with a key that no save invalidates, even if there is no logo. */
export function useCompanyLogo(uuid: string, enabled: boolean) {
  const logo = userQuery(
    (user) => ['jobs-company-logo', user, uuid],
    () => readBytes(at(`${companyPath(uuid)}/logo`)),
    enabled && uuid !== '',
  );
  return useQuery({
    ...logo,
    enabled: ({ state }) => logo.enabled === true && state.status !== 'error',
    staleTime: 'static',
    retry: false,
  });
}

/** A reason belongs to its shelf: whoever moves a company and gives one has them sent in this order. */
const companiesScope = at('/companies');

export const storedCompany = (company: JobCompany) => ({
  ...storedAt(companyPath(company.uuid), company),
  scope: companiesScope,
});

export const useDeleteCompany = ({ uuid, name, notes }: JobCompany) =>
  useJobsSave(() => remove(at(companyPath(uuid)), { notes }), {
    deletes: jobsQuery(companyPath(uuid)).queryKey,
    scope: companiesScope,
    source: `delete ${companyPath(uuid)}`,
    ifFailed: `Could not delete ${name}.`,
  });

type Move = Omit<ShelfMoveRequest, 'company_uuids'>;

interface ShelfMoves {
  /** The shelves before the move, by company. */
  from: Record<string, CompanyShelf>;
  to: Record<string, Move>;
}

const movedElsewhere = 'Some were moved somewhere else since. Save again to move them from there.';

/** Companies that are moved in the same way are sent together. The first failure ends it. */
const moveCompanies = changeSender('jobs/shelf', async ({ from, to }: ShelfMoves, memory) => {
  let uuids = Object.keys(to).filter((uuid) => !isLeftAlone(memory, uuid));
  if (memory.isFurther) {
    const read = (uuid: string) => getJobs<JobCompany>(companyPath(uuid)).catch(unlessGone);
    const companies = await Promise.all(uuids.map(read));
    const now = new Map(companies.flatMap((one) => (one ? [[one.uuid, one.shelf]] : [])));
    const isElsewhere = (uuid: string) => now.get(uuid) !== from[uuid];
    const hasArrived = (uuid: string) => isElsewhere(uuid) && now.get(uuid) === to[uuid]?.shelf;
    uuids = uuids.filter((uuid) => now.has(uuid) && !hasArrived(uuid));
    if (uuids.some(isElsewhere)) askOnce(memory, new Error(movedElsewhere));
  }
  for (const company_uuids of groupBy(uuids, (uuid) => hashKey([to[uuid]])).values()) {
    const data = { company_uuids, ...to[company_uuids[0] ?? ''] };
    await attempt(memory, { url: at('/companies/shelf'), method: 'PUT', data });
  }
});

/** Puts a company on the shelf to which it is being moved; undefined while none is. */
function useMovedCompanies() {
  const pending = useSaves(
    (save) => save.state.status === 'pending' && factsOf(save).call?.by === 'jobs/shelf',
  );
  if (pending.length === 0) return undefined;
  const moves = pending.flatMap(({ state }) => state.variables as readonly CompanyMove[]);
  const last = new Map(moves.map(([{ uuid }, move]) => [uuid, move]));
  return <Company extends ListedCompany>(company: Company): Company => {
    const move = last.get(company.uuid);
    return move ? { ...company, shelf: move.shelf, shelf_why: move.why ?? null } : company;
  };
}

export type CompanyMove = readonly [company: Pick<ListedCompany, 'uuid' | 'shelf'>, move: Move];

export const useMoveCompanies = (
  options?: Pick<SaveOptions<readonly CompanyMove[]>, 'waitsForReads' | 'source'>,
) =>
  useJobsSave(
    (moves: readonly CompanyMove[]) =>
      moveCompanies({
        from: Object.fromEntries(moves.map(([{ uuid, shelf }]) => [uuid, shelf])),
        to: Object.fromEntries(moves.map(([{ uuid }, move]) => [uuid, move])),
      }),
    { ...options, scope: companiesScope, ifFailed: 'Could not move companies.' },
  );

const profileUrl = at('/profile');

/** As the user has left it: whoever comes back goes on from there. */
export const useJobsProfile = () =>
  useAsLeft(jobsQuery<JobsProfile>('/profile'), profileAsLeft, profileUrl);

function profileAsLeft(read: JobsProfile, { sent, added, isRemoved }: OnTheirWay): JobsProfile {
  const corrections = [
    ...read.corrections.filter(({ uuid }) => !isRemoved(at(correctionPath(uuid)))),
    ...added<NewCorrection>(at('/profile/corrections'), read.corrections).map(({ id, values }) => ({
      ...values,
      uuid: id,
    })),
  ];
  return sent<ProfileChange>(profileUrl).reduce<JobsProfile>(
    (profile, edit) => merged(edit.from, edit.to, withPlaceIds(profile, edit)),
    { ...read, corrections },
  );
}

/** Its places are rows with ids. */
type ProfileChange = Edit<Partial<JobsProfile>>;

export const changeProfile = recordSender(
  'jobs/profile',
  (edit: ProfileChange) => ({
    read: async () =>
      pick(withPlaceIds(await getJobs<JobsProfile>('/profile'), edit), Object.keys(edit.to)),
    put: ({ places, ...others }) => ({
      url: profileUrl,
      method: 'PUT',
      data: { ...others, places: places?.map(({ name, note }) => ({ name, note })) },
    }),
    texts: ['summary', 'about_md'],
  }),
  { aboutOf: () => profileUrl },
);

/**
 * The server knows a place only by its name. Here it has the id of the row that shows it: the one of that
 * name or, if that is gone, the one at its place.
 */
const withPlaceIds = (profile: JobsProfile, { from, to }: ProfileChange): JobsProfile => {
  const [before = [], after = []] = [from.places, to.places];
  const isThere = (name?: string) => profile.places.some((place) => place.name === name);
  const places = profile.places.map((place, index) => {
    const named = [...before, ...after].find(({ name }) => name === place.name);
    const { id } = named ?? (isThere(before[index]?.name) ? {} : { ...before[index] });
    return { ...place, id };
  });
  return { ...profile, places };
};

export const storedProfile = (fields: JobsProfile): SelfSavingRecord<JobsProfile> => ({
  name: 'profile',
  fields,
  callOf: changeProfile,
});

/** For choices and places. */
export const useProfileChanges = (form?: SavedForm) =>
  useJobsSave(changeProfile, {
    form,
    waitsForReads: false,
    ifFailed: ({ to }) =>
      to.places ? 'Could not change your places.' : "Could not save how you're looking.",
  });

interface NewCorrection {
  text: string;
  said_on: string;
}

export const useKeepCorrection = (options: SaveOptions<NewCorrection>) =>
  useAddTo('/profile', 'corrections', {
    ifFailed: 'Could not keep a correction.',
    textOf: ({ text }) => text,
    ...options,
  });

const correctionPath = (uuid: string) => serverPath`/profile/corrections/${uuid}`;

export const useRemoveCorrection = (uuid: string) =>
  useJobsSave(() => remove(at(correctionPath(uuid))), {
    source: `remove ${correctionPath(uuid)}`,
    ifFailed: 'Could not remove a correction.',
  });

/** The two lists that the user can reorder. */
interface Lists {
  flags: JobFlag;
  rules: JobRule;
}
export type ListName = keyof Lists;

/** What is removed is gone at the press; what had to wait for the network is there, since its form has closed. */
const entriesAsLeft =
  (list: ListName) =>
  <Entry extends JobFlag | JobRule>(read: Entry[], left: OnTheirWay): Entry[] => [
    ...left.everywhere(read).filter(({ uuid }) => !left.isRemoved(at(entryPath(list, uuid)))),
    ...left
      .added<Entry>(at(`/${list}`), read)
      .filter(({ hasWaited }) => hasWaited)
      .map(({ id, values }) => ({ ...newEntry, ...values, uuid: id })),
  ];
const flagsAsLeft = entriesAsLeft('flags');
const rulesAsLeft = entriesAsLeft('rules');

export const useFlags = () => useAsLeft(jobsQuery<JobFlag[]>('/flags'), flagsAsLeft, at('/flags'));
export const useRules = (enabled?: boolean) =>
  useAsLeft(jobsQuery<JobRule[]>('/rules', {}, enabled), rulesAsLeft, at('/rules'));

const newEntry = { icon: 'icon:flag', colour: 0, builtin: false, caught_count: 0 };

type NewEntry<Entry extends JobFlag | JobRule> = Pick<Entry, 'name' | 'looks_for' | 'kind'>;

const addEntry = <Entry>(url: string, data: object) =>
  create<Entry>({ url, data, changedBy: `PATCH ${url}/{uuid}` });

export const useAddEntry = <List extends ListName>(list: List, form?: SavedForm) =>
  useJobsSave(
    (data: NewEntry<Lists[List]>) =>
      listedIn(jobsQuery(`/${list}`), addEntry<Lists[List]>(at(`/${list}`), data)),
    {
      form,
      scope: listScope(list),
      ifFailed: ({ name }) => `Could not add “${name}”.`,
      textOf: ({ looks_for }) => looks_for,
    },
  );

/**
 * An order names every entry: it waits for those that are added and removed before it. And a rule stays until the
 * companies are moved that match it.
 */
const listScope = (list: ListName) => (list === 'rules' ? companiesScope : at(`/${list}`));

const entryPath = (list: ListName, uuid: string) => serverPath`/${list}/${uuid}`;

/** A flag or a rule. */
export const storedEntry = <List extends ListName>(list: List, entry: Lists[List]) => ({
  ...storedAt(entryPath(list, entry.uuid), entry, { read: at(`/${list}`), id: entry.uuid }),
  scope: listScope(list),
});

export const useRemoveEntry = (list: ListName) =>
  useJobsSave((uuid: string) => remove(at(entryPath(list, uuid))), {
    scope: listScope(list),
    ifFailed: `Could not remove one of your ${list}.`,
  });

interface RuleWish extends Edit<{ isKept: boolean }> {
  rule: NewEntry<JobRule>;
}

/** Only the very rule is removed, never one that the user has under the same name. */
const keepRule = changeSender('jobs/suggested-rule', async ({ rule, to }: RuleWish, memory) => {
  const kept = (await getJobs<JobRule[]>('/rules')).find((one) => isAlike(one, rule));
  if (to.isKept === (kept !== undefined)) return;
  const url = at(kept ? entryPath('rules', kept.uuid) : '/rules');
  await attempt(memory, kept ? { url, method: 'DELETE' } : { url, method: 'POST', data: rule });
});

/** A rule that a card suggests is kept, or not any more. */
export const useKeepRule = () =>
  useJobsSave((wish: RuleWish) => keepRule(wish), { scope: listScope('rules') });

type Order = { uuids: string[] };

const changeOrder = recordSender('jobs/order', ({ list }: Edit<Order> & { list: ListName }) => ({
  read: async () => ({
    uuids: (await getJobs<Lists[ListName][]>(`/${list}`)).map(({ uuid }) => uuid),
  }),
  put: (data) => ({ url: at(`/${list}/order`), method: 'PUT', data }),
}));

export const useSaveOrder = (list: ListName) =>
  useJobsSave((edit: Edit<Order>) => changeOrder({ list, ...edit }), {
    scope: listScope(list),
    ifFailed: `Could not reorder your ${list}.`,
  });

/** Adds to one of the lists in the record at `path`. */
const useAddTo = <Sent extends object>(path: string, part: string, options: SaveOptions<Sent>) =>
  useJobsSave<Sent>(
    (data) =>
      listedIn(
        jobsQuery(path),
        create({ url: at(`${path}/${part}`), data, listed: { url: at(path), part } }),
      ),
    options,
  );

/** The screens have their own words for what was refused, unless another try can only end the same. */
export const useJobsSave = appSave({
  changes: ['jobs'],
  reasonOf: (refusal) => (isHopeless(refusal) ? errorText(refusal, '') : undefined),
});
