import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useMemo } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { apiRequest } from '#/api/apiRequest.ts';
import { requestData, useWrite } from '#/api/appData.ts';
import { requestLongData } from '#/api/longAnswer.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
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

function useTimeQuery<T>(path: string, params?: object, options?: ReadOptions) {
  const user = useCurrentUser();
  return useQuery({
    queryKey: [...timeKey, user?.id, path, params],
    queryFn: ({ signal }) =>
      requestLongData<T>({ url: time + path, method: 'GET', params: { ...params }, signal }),
    enabled: user !== null,
    ...options,
  });
}

/**
 * One write; Time is read again before `onSaved`. The shell says `failure` when its screen or dialog
 * has gone by then, with the note that was typed.
 */
function useTimeMutation<Sent = void, Answered = unknown>(
  request: (sent: Sent) => Promise<Answered>,
  failure?: string,
  onSaved?: (answer: Answered) => void,
  noteOf?: (sent: Sent) => string,
) {
  const cache = useQueryClient();
  const send = (sent: Sent) =>
    request(sent).catch((failure: unknown) => {
      // What is on view is old: a form opened again would bring the same revision, and a timer that
      // was deleted elsewhere would stay.
      if (failure instanceof ApiError && [404, 409].includes(failure.status))
        void cache.invalidateQueries({ queryKey: timeKey });
      throw failure;
    });
  return useWrite(send, {
    changes: timeKey,
    single: true,
    failedAfterLeaving: failure
      ? (sent) => ({ message: failure, text: noteOf?.(sent) })
      : undefined,
    onSaved: (_sent, answer) => onSaved?.(answer),
  });
}

const post = <T>(path: string, data: object) =>
  requestData<T>({ url: time + path, method: 'POST', data });
const remove = (path: string) => apiRequest({ url: time + path, method: 'DELETE' });

/** Adds to a list, or changes the given record of it at the revision that was read. */
const save = <T>(list: string, old: { id: string; revision: number } | undefined, data: object) =>
  old
    ? requestData<T>({
        url: time + list + serverPath`/${old.id}`,
        method: 'PATCH',
        data: { ...data, revision: old.revision },
      })
    : post<T>(list, data);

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
) =>
  useTimeMutation(
    (body: CategoryBody) => save<TimeCategory>('/categories', old, body),
    'Could not save the category.',
    onSaved,
  );

export const useRunningEntry = (options?: ReadOptions) =>
  useTimeQuery<TimeEntry | null>('/entries/running', undefined, options);
export const useStartTimer = (onSaved: () => void) =>
  useTimeMutation(
    (body: Omit<EntryBody, 'ended_at'>) => post('/entries', body),
    'Could not start the timer.',
    onSaved,
    ({ note }) => note,
  );
export const useStopEntry = () =>
  useTimeMutation(
    (id: string) => post(serverPath`/entries/${id}/stop`, {}),
    'Could not stop the timer.',
  );
export const useSaveEntry = (old: TimeEntry | undefined, onSaved: () => void) =>
  useTimeMutation(
    (body: EntryBody) => save('/entries', old, body),
    'Could not save the entry.',
    onSaved,
    ({ note }) => note,
  );
export const useDeleteEntry = (id: string, onSaved: () => void) =>
  useTimeMutation(() => remove(serverPath`/entries/${id}`), 'Could not delete the entry.', onSaved);

/** The entries that a refused save would have crossed. */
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
  useTimeMutation(
    (body: RuleBody) => save('/rules', old, body),
    'Could not save the rule.',
    onSaved,
  );
export const useDeleteRule = (id: string, onSaved: () => void) =>
  useTimeMutation(() => remove(serverPath`/rules/${id}`), 'Could not delete the rule.', onSaved);
export const useOrderRules = () =>
  useTimeMutation(
    (ids: string[]) => apiRequest({ url: `${time}/rules/order`, method: 'PUT', data: { ids } }),
    'Could not change the order of the rules.',
  );

export const useFileApp = (app_id: string, onSaved: () => void) =>
  useTimeMutation(
    async (path: string) => {
      const { id } = await post<TimeCategory>('/categories/resolve', { path });
      await post('/rules', { app_id, title_contains: null, action: 'category', category_id: id });
    },
    'Could not file the app.',
    onSaved,
  );

/** Under a key of its own, so that no write fetches it again. */
export function useTimeAppIcon({ app_id, app_icon }: RecordedApp): string | undefined {
  const user = useCurrentUser();
  const { data } = useQuery({
    queryKey: ['time-app-icon', user?.id, app_id, app_icon],
    queryFn: () =>
      apiRequest({
        url: `${time}/apps/icon`,
        method: 'GET',
        params: { app_id, v: app_icon },
        responseType: 'blob',
      }),
    enabled: user !== null && Boolean(app_icon),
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
export const revokeDevice = (id: string) => remove(serverPath`/devices/${id}`);
export const useRevokeDevice = (id: string, onSaved: () => void) =>
  useTimeMutation(() => revokeDevice(id), 'Could not revoke the device.', onSaved);

/**
 * The key goes to `show` and is not the write's result, which the query library would keep. The shell
 * offers no second try: that key would show nowhere.
 */
export const useAddDevice = (show: (added: DeviceWithKey) => void) =>
  useTimeMutation(async (name: string) => show(await addDevice({ name })));
