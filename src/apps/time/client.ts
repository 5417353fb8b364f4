import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { apiRequest } from '#/api/apiRequest.ts';
import {
  readData,
  requestData,
  requestDeletion,
  useWrite,
  type WriteOptions,
} from '#/api/appData.ts';
import { requestLongData } from '#/api/longAnswer.ts';
import { madeIn, saysAll } from '#/api/lostAnswers.ts';
import { merged, refuseToOverwrite } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { mondayOf } from '#/ui/dates/calendar.ts';
import { addDays, deviceTimeZone } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useLocalAddress } from '#/ui/files/localAddress.ts';
import { buildCategoryIndex } from './categories.ts';
import type {
  EntryBody,
  RecordedApp,
  RecorderDevice,
  RuleBody,
  TimeCategory,
  TimeEntry,
  TimeEntryConflict,
  TimeReport,
  TimeRule,
  TimeTimeline,
} from './records.ts';

const time = '/api/v1/time';
export const timeKey = ['time'];

interface ReadOptions {
  refetchInterval?: number;
  refetchIntervalInBackground?: boolean;
  retry?: (failures: number) => boolean;
}

const timeQuery = <T>(path: string, params?: object) =>
  userQuery(
    (user) => [...timeKey, user, path, params],
    ({ signal }) =>
      requestLongData<T>({ url: time + path, method: 'GET', params: { ...params }, signal }),
  );

const useTimeQuery = <T>(path: string, params?: object, options?: ReadOptions) =>
  useQuery({ ...timeQuery<T>(path, params), ...options });

/** Refetches Time before `onSaved`, and after a failure, which may mean that the data was outdated. */
const useTimeWrite = <Sent = void, Answered = unknown>(
  request: (sent: Sent) => Promise<Answered>,
  options?: Partial<WriteOptions<Sent, Answered>>,
) => useWrite(request, { changes: timeKey, single: true, rereadsAfterFailure: true, ...options });

const post = <T>(path: string, data: object) =>
  requestData<T>({ url: time + path, method: 'POST', data });

/** Adds to a list, or changes `old`. The server uses its revision to check that it is the latest. */
const save = <T>(list: string, old: { id: string; revision: number } | undefined, data: object) =>
  old
    ? requestData<T>({
        url: time + list + serverPath`/${old.id}`,
        method: 'PATCH',
        data: { ...data, revision: old.revision },
      })
    : post<T>(list, data);

/** The same for a list that is fetched whole. A change is merged with one just made on another device. */
function useSaveIn<Body extends object, Saved extends Body & { id: string; revision: number }>(
  list: string,
  old: Saved | undefined,
  onSaved?: (saved: Saved) => void,
) {
  const all = timeQuery<Saved[]>(list);
  const send = (body: Body) =>
    save<Saved>(list, old, body).catch(async (failure: unknown) => {
      if (!old || !isRevisionConflict(failure)) throw failure;
      const known = await readData<Saved[]>(time + list);
      const now = known.find(({ id }) => id === old.id);
      if (!now) throw failure;
      const result = merged<Saved>(old, { ...old, ...body }, now);
      const fields = Object.keys(body).map((field) => [field, result[field as keyof Saved]]);
      return save<Saved>(list, now, Object.fromEntries(fields));
    });
  return useTimeWrite(send, {
    madeIn: old
      ? undefined
      : madeIn(all, (known, body) => known.filter((one) => saysAll(one, body))),
    onSaved: (_, saved) => onSaved?.(saved),
  });
}

const useDeletion = (list: string, id: string, onSaved: () => void) =>
  useTimeWrite(() => requestDeletion(time + list + serverPath`/${id}`), { onSaved });

export function useTimeCategories() {
  const read = useTimeQuery<TimeCategory[]>('/categories');
  const index = useMemo(() => buildCategoryIndex(read.data ?? []), [read.data]);
  return { read, index };
}

type CategoryBody = Pick<TimeCategory, 'name' | 'color'> &
  Partial<Pick<TimeCategory, 'icon' | 'archived' | 'parent_id'>>;
export const useSaveCategory = (
  old: TimeCategory | undefined,
  onSaved: (saved: TimeCategory) => void,
) => useSaveIn<CategoryBody, TimeCategory>('/categories', old, onSaved);

export const useRunningEntry = (options?: ReadOptions) =>
  useTimeQuery<TimeEntry | null>('/entries/running', undefined, options);
export function useStartTimer(onSaved: () => void) {
  const running = timeQuery<TimeEntry | null>('/entries/running');
  return useTimeWrite(
    (body: Pick<EntryBody, 'category_id' | 'note'>) =>
      post<TimeEntry>('/entries', { ...body, started_at: new Date().toISOString() }),
    {
      madeIn: madeIn(running, (entry, { category_id }) =>
        entry?.category_id === category_id ? [entry] : [],
      ),
      failedAfterLeaving: ({ note }) => ({ text: note }),
      onSaved,
    },
  );
}
export const useStopEntry = () =>
  useTimeWrite((id: string) => post(serverPath`/entries/${id}/stop`, {}));

/** `day` is the day on which the entry starts. */
export function useSaveEntry(old: TimeEntry | undefined, day: string, onSaved: () => void) {
  const timeline = timeQuery<TimeTimeline>('/timeline', reportRange(day));
  const isSame = (entry: TimeEntry, body: EntryBody) =>
    entry.category_id === body.category_id &&
    Date.parse(entry.started_at) === Date.parse(body.started_at);
  return useTimeWrite(
    async ({ from, to }: { from: Pick<EntryBody, 'note'>; to: EntryBody }) => {
      if (old) refuseToOverwrite(from.note, to.note, old.note);
      return save<TimeEntry>('/entries', old, to);
    },
    {
      madeIn: old
        ? undefined
        : madeIn(timeline, ({ entries }, { to }) => entries.filter((entry) => isSame(entry, to))),
      failedAfterLeaving: ({ to }) => ({ text: to.note }),
      onSaved,
    },
  );
}
export const useDeleteEntry = (id: string, onSaved: () => void) =>
  useDeletion('/entries', id, onSaved);

/** Whether another device has changed the record since it was fetched. */
export const isRevisionConflict = (failure: unknown) =>
  failure instanceof ApiError && failure.code === 'revision_conflict';

/** The entries that overlap with a refused one. */
export function overlapConflicts(error: unknown): TimeEntryConflict[] | null {
  if (!(error instanceof ApiError) || error.status !== 409 || error.code !== 'entry_overlap')
    return null;
  const { conflicts } = error.body as { conflicts?: unknown };
  return Array.isArray(conflicts) && conflicts.length ? conflicts : null;
}

const reportRange = (start: string, end = start) => ({ start, end, tz: deviceTimeZone() ?? 'UTC' });
export const useTimeReport = (start: string, end?: string) =>
  useTimeQuery<TimeReport>('/report', reportRange(start, end));
export const useWeekReport = (monday: string) => useTimeReport(monday, addDays(monday, 6));
export const useThisWeekReport = () => useWeekReport(mondayOf(useToday()));
export const useTimeTimeline = (day: string) =>
  useTimeQuery<TimeTimeline>('/timeline', reportRange(day));

export const useTimeRules = () => useTimeQuery<TimeRule[]>('/rules');
export const useSaveRule = (old?: TimeRule, onSaved?: () => void) =>
  useSaveIn<RuleBody, TimeRule>('/rules', old, onSaved);
export const useDeleteRule = (id: string, onSaved: () => void) =>
  useDeletion('/rules', id, onSaved);
export const useOrderRules = () =>
  useTimeWrite((ids: string[]) =>
    apiRequest({ url: `${time}/rules/order`, method: 'PUT', data: { ids } }),
  );

export function useFileApp(onSaved: () => void) {
  const rules = timeQuery<TimeRule[]>('/rules');
  return useTimeWrite(
    async ({ app_id, path }: { app_id: string; path: string }) => {
      const { id } = await post<TimeCategory>('/categories/resolve', { path });
      const rule = { app_id, title_contains: null, action: 'category', category_id: id };
      return post<TimeRule>('/rules', rule);
    },
    {
      madeIn: madeIn(rules, (known, { app_id }) => known.filter((rule) => rule.app_id === app_id)),
      onSaved,
    },
  );
}

/** Cached under a separate key, so that writes don't refetch it. */
export function useTimeAppIcon({ app_id, app_icon }: RecordedApp): string | undefined {
  const icon = userQuery(
    (user) => ['time-app-icon', user, app_id, app_icon],
    () =>
      apiRequest({
        url: `${time}/apps/icon`,
        method: 'GET',
        params: { app_id, v: app_icon },
        responseType: 'blob',
      }),
    Boolean(app_icon),
  );
  const { data } = useQuery({
    ...icon,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
    retryOnMount: false,
  });
  return useLocalAddress(data);
}

export interface DeviceWithKey {
  device: RecorderDevice;
  key: string;
}
export const useDevices = () => useTimeQuery<RecorderDevice[]>('/devices');
export const addDevice = (body: { name: string; kind?: RecorderDevice['kind'] }) =>
  post<DeviceWithKey>('/devices', body);
export const revokeDevice = (id: string) => requestDeletion(time + serverPath`/devices/${id}`);
export const useRevokeDevice = (id: string, onSaved: () => void) =>
  useDeletion('/devices', id, onSaved);

/** The key is passed to `show` instead of being returned, since the query library would cache the result. */
export const useAddDevice = (show: (added: DeviceWithKey) => void) =>
  useTimeWrite(async (name: string) => show(await addDevice({ name })), {
    staysSilent: 'Once the dialog is closed, a second try would make a key that shows nowhere.',
  });
