import { useQuery } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData, requestDeletion, useIsShown } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { createRecord, recordSender, remove } from '#/api/calls.ts';
import { requestLongData } from '#/api/longAnswer.ts';
import { type Edit, pick } from '#/api/merging.ts';
import {
  attempt,
  drawnAs,
  instantIfWaited,
  lastSeen,
  listedIn,
  sender,
  setting,
} from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useChanges } from '#/api/useChanges.ts';
import { type Addition, newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SavedForm, type SaveOptions, useWork } from '#/api/useSave.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { mondayOf } from '#/ui/dates/calendar.ts';
import { addDays, deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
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

const useTimeQuery = <T>(path: string, params?: object) => useQuery(timeQuery<T>(path, params));

/** Refetches Time before `onSaved`. */
const useTimeSave = appSave({ changes: timeKey });

interface Stored {
  id: string;
  revision: number;
}

/** Sends the fields that an edit holds. The server checks by the revision that it is the latest. */
const requestFor = (url: string, { to }: Edit<object>, record: Stored): ApiRequestConfig => {
  const data = { ...pick(record, Object.keys(to)), revision: record.revision };
  return { url, method: 'PATCH', data };
};

/** Changes a record of a list that is fetched whole. */
const changeListed = recordSender(
  'time/change-listed',
  ({ url, list, id, ...edit }: Edit<object> & { url: string; list: string; id: string }) => ({
    read: async () => (await readData<Stored[]>(list)).find((one) => one.id === id),
    put: (record) => requestFor(url, edit, record),
  }),
);

/** Creates a record. What is typed into its form until there is an answer changes the same one. */
const addRecord: typeof createRecord = (sent, memory) =>
  createRecord(
    {
      ...sent,
      changeFound(found) {
        // Some that a change needs are not in the form for a new one.
        const { id, ...others } = pick(found as TimeCategory & TimeEntry, [
          'id',
          'archived',
          'started_at',
          'revision',
        ]);
        return { url: `${sent.url}/${id}`, method: 'PATCH', data: { ...others, ...sent.data } };
      },
    },
    memory,
  );
const add = sender('time/add', addRecord);

/** The records at a path as the user has left them. */
function useRecordsAsLeft<Body extends object, Saved extends Stored>(
  path: string,
  made: (addition: Addition<Body>) => Saved | undefined,
) {
  const at = time + path;
  const draw = useCallback(
    (all: Saved[], { list }: OnTheirWay) => list<Saved, Body>(all, { at, made, inOrder: newLast }),
    [at, made],
  );
  return useAsLeft(timeQuery<Saved[]>(path), draw, at);
}

/** Adds to such a list, or changes `old`. */
const useSaveIn = <Body extends object, Saved extends Body & Stored>(
  path: string,
  old: Saved | undefined,
  options: SaveOptions<Edit<Body>, Saved>,
) => {
  const list = time + path;
  return useTimeSave<Edit<Body>, Saved>(
    ({ from, to }) =>
      old
        ? changeListed({ url: list + serverPath`/${old.id}`, list, id: old.id, from, to })
        : listedIn(timeQuery(path), add({ url: list, data: to })),
    { scope: list, ...options },
  );
};

const useDeletion = (list: string, id: string) =>
  useTimeSave(() => remove(time + list + serverPath`/${id}`), { scope: time + list });

export function useTimeCategories() {
  const read = useRecordsAsLeft('/categories', newCategory);
  const index = useMemo(() => buildCategoryIndex(read.data ?? []), [read.data]);
  return { read, index };
}

const newCategory = ({ id, values }: Addition<CategoryBody>): TimeCategory => ({
  ...{ id, revision: 0, icon: null, archived: false, parent_id: null, path: values.name },
  ...values,
});

export type CategoryBody = Pick<TimeCategory, 'name' | 'color'> &
  Partial<Pick<TimeCategory, 'icon' | 'archived' | 'parent_id'>>;
export const useSaveCategory = (
  old: TimeCategory | undefined,
  options: SaveOptions<Edit<CategoryBody>, TimeCategory>,
) =>
  // In turn with the rules: an app may be filed under its new name next.
  useSaveIn<CategoryBody, TimeCategory>('/categories', old, { scope: rules, ...options });

/** Two entries can't overlap, so all their changes are sent in order: a timer starts after the last was stopped. */
const entries = `${time}/entries`;
const entryUrl = (id: string) => entries + serverPath`/${id}`;
const running = `${entries}/running`;

/** The timer that runs, as the user has left it; null if there is none. */
export const useRunningEntry = (options?: ReadOptions) =>
  useAsLeft(
    { ...timeQuery<TimeEntry | null>('/entries/running'), ...options },
    runningAsLeft,
    entries,
  );

const runningAsLeft = (read: TimeEntry | null, onTheirWay: OnTheirWay) =>
  entriesAsLeft(read ? [read] : [], onTheirWay).find(({ ended_at }) => !ended_at) ?? null;

/** Entries with those that are on their way, and timers as they were started and stopped. */
function entriesAsLeft(
  all: TimeEntry[],
  { list, changed }: OnTheirWay,
  isMeant = (_startedAt: string) => true,
): TimeEntry[] {
  const made = ({ id, values, pressedAt, hasWaited }: Addition<NewEntry>) => {
    const started_at = values.started_at ?? new Date(pressedAt).toISOString();
    // A timer's form says itself that it is being started.
    const isShown = (values.ended_at || hasWaited) && isMeant(started_at);
    return isShown ? { id, revision: 0, source: 'manual', ...values, started_at } : undefined;
  };
  const left = list<TimeEntry, NewEntry>(all, { at: entries, made, inOrder: newLast });
  const stops = changed(noStops, running) ?? noStops;
  if (stops === noStops) return left;
  // A timer that was stopped before the server had it is the one that runs there by now.
  const others = Object.entries(stops).filter(([id]) => left.every((entry) => entry.id !== id));
  const [, stopOfSaved = null] = others.findLast(([id]) => isUnsaved(id)) ?? [];
  return left.map((entry) => {
    const stop = stops[entry.id] ?? (isUnsaved(entry.id) ? null : stopOfSaved);
    return entry.ended_at ? entry : { ...entry, ended_at: stop };
  });
}

/** When timers were stopped, by their ids. */
type Stops = Record<string, string>;
const noStops: Stops = {};

type TimerBody = Pick<EntryBody, 'category_id' | 'note'>;
type NewEntry = Omit<EntryBody, 'started_at'> & Partial<EntryBody>;
/** It starts when it is sent: the last one was stopped by then. If that had to wait, it starts at the press. */
const startTimer = sender('time/start-timer', (data: TimerBody, memory) =>
  addRecord(
    {
      url: entries,
      data,
      besides: { started_at: instantIfWaited(memory) ?? new Date().toISOString() },
      readList: async () => [await readData<TimeEntry | null>(running)].filter(Boolean),
    },
    memory,
  ),
);
export const useStartTimer = (options: SaveOptions<TimerBody>) =>
  useTimeSave(
    (timer: TimerBody) => {
      const call = drawnAs(startTimer(timer), entries, { ...timer, ended_at: null });
      return listedIn(timeQuery('/entries/running'), call);
    },
    {
      scope: entries,
      ifFailed: 'Could not start the timer.',
      textOf: ({ note }) => note,
      ...options,
    },
  );

interface TimerStop {
  url: string;
  id: string;
  /** For one that the server didn't have at the press: when it was started. */
  begun?: string | undefined;
}

/** The server ends it when it is told. If that had to wait, it ends when the user pressed. */
const stopTimer = sender('time/stop-timer', async ({ url, id, begun }: TimerStop, memory) => {
  const ended_at = instantIfWaited(memory);
  const stop = (at: string) => attempt(memory, { url: `${at}/stop`, method: 'POST', data: {} });
  if (!ended_at && !begun) return stop(url);
  const now = await readData<TimeEntry | null>(running);
  const began = Date.parse(now?.started_at ?? '');
  // It begins at its press, or when it is sent, at most half a minute later. Any other is that of another device, because
  // of which this one was refused.
  const isThis = begun ? Math.abs(began - Date.parse(begun)) <= 30_000 : now?.id === id;
  // It was stopped meanwhile.
  if (!now || !isThis) return undefined;
  const at = entryUrl(now.id);
  const isLate = ended_at && began < Date.parse(ended_at);
  if (!isLate) return stop(at);
  const { category_id, started_at, note, revision } = now;
  const data = { category_id, started_at, ended_at, note, revision };
  return attempt(memory, { url: at, method: 'PATCH', data });
});

/** A stopped timer is gone at the press, and is back if that fails. */
export const useStopEntry = (timer?: TimeEntry, options?: SaveOptions<string>) =>
  useTimeSave(
    (id: string) => {
      const begun = isUnsaved(id) ? timer?.started_at : undefined;
      const call = setting(stopTimer({ url: entryUrl(id), id, begun }), ['ended_at']);
      return drawnAs(call, running, { [id]: new Date().toISOString() });
    },
    {
      scope: entries,
      ifFailed: 'Could not stop the timer.',
      ...options,
    },
  );

type EntryEdit = Edit<EntryBody>;

/**
 * `now` is the entry as the user has seen it: a change made elsewhere since then is refused. Their own last
 * save has moved it on.
 */
const changeEntry = recordSender(
  'time/change-entry',
  ({ url, now, ...edit }: EntryEdit & { url: string; now: TimeEntry }, memory) => ({
    read: async () => {
      const seen = lastSeen(now, memory);
      if (!memory.isFurther) return seen;
      const { to } = (memory.unanswered ?? memory.lastSent ?? edit) as EntryEdit;
      const params = reportRange(toIsoDate(to.started_at));
      const { entries } = await readData<TimeTimeline>(`${time}/timeline`, undefined, params);
      return entries.find(({ id }) => id === now.id) ?? seen;
    },
    put: (record: TimeEntry) => requestFor(url, edit, record),
    texts: ['note'],
  }),
);

/** `day` is the day on which the entry starts. */
export function useSaveEntry(
  old: TimeEntry | undefined,
  day: string,
  options: SaveOptions<EntryEdit>,
) {
  const params = reportRange(day);
  return useTimeSave<EntryEdit>(
    ({ from, to }) =>
      old
        ? changeEntry({ url: entryUrl(old.id), now: old, from, to })
        : listedIn(
            timeQuery('/timeline', params),
            add({
              url: entries,
              data: to,
              listed: { url: `${time}/timeline`, params, part: 'entries' },
            }),
          ),
    {
      scope: entries,
      ifFailed: 'Could not save the entry.',
      textOf: ({ to }) => to.note,
      ...options,
    },
  );
}
export const useDeleteEntry = (id: string) => useDeletion('/entries', id);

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
export function useThisWeekReport() {
  const monday = mondayOf(useToday());
  const range = reportRange(monday, addDays(monday, 6));
  return useAsLeft(timeQuery<TimeReport>('/report', range), withoutIgnored, rules);
}
/** An app that was just ignored leaves the unsorted ones with all its windows. */
function withoutIgnored(report: TimeReport, { added }: OnTheirWay): TimeReport {
  const ignored = added<RuleBody>(rules, [])
    .filter(({ values }) => values.action === 'ignore' && !values.title_contains)
    .map(({ values }) => values.app_id);
  const unsorted_top = report.unsorted_top.filter(({ app_id }) => !ignored.includes(app_id));
  return { ...report, unsorted_top };
}
/** The day as the user has left it. */
export function useTimeTimeline(day: string) {
  const draw = useCallback(
    (read: TimeTimeline, onTheirWay: OnTheirWay) => {
      const isOfDay = (startedAt: string) => toIsoDate(startedAt) === day;
      const left = entriesAsLeft(read.entries, onTheirWay, isOfDay);
      // The same object if nothing is on its way: grouping the day's sessions takes long.
      return left === read.entries ? read : { ...read, entries: left };
    },
    [day],
  );
  return useAsLeft(timeQuery<TimeTimeline>('/timeline', reportRange(day)), draw, entries);
}

export const useTimeRules = () => useRecordsAsLeft('/rules', newRule);

const newRule = ({ id, values }: Addition<RuleBody>): TimeRule => ({
  ...{ id, revision: 0, position: Number.MAX_SAFE_INTEGER },
  ...values,
});
const rules = `${time}/rules`;

export const useSaveRule = (old: TimeRule | undefined, options: SaveOptions<Edit<RuleBody>>) =>
  useSaveIn<RuleBody, TimeRule>('/rules', old, options);
export const useDeleteRule = (id: string) => useDeletion('/rules', id);

const orderRules = recordSender('time/order-rules', (_: Edit<{ ids: string[] }>) => ({
  read: async () => {
    const all = await readData<TimeRule[]>(rules);
    return { ids: all.sort((a, b) => a.position - b.position).map(({ id }) => id) };
  },
  put: (data) => ({ url: `${rules}/order`, method: 'PUT', data }),
}));
/** Each move is shown at once. */
export const useRuleOrder = (read: TimeRule[]) =>
  useChanges(read, orderRules, {
    changes: timeKey,
    of: timeQuery('/rules').queryKey,
    scope: rules,
    draw: (shown, { to }) => shown.map((rule) => ({ ...rule, position: to.ids.indexOf(rule.id) })),
    ifFailed: 'Could not change the order of the rules.',
  });

interface Filing {
  app_id: string;
  path: string;
}
const fileApp = sender('time/file-app', async ({ app_id, path }: Filing, memory, once) => {
  const { id } = await once(path, () =>
    requestData<TimeCategory>({
      url: `${time}/categories/resolve`,
      method: 'POST',
      data: { path },
    }),
  );
  const rule = { app_id, title_contains: null, action: 'category', category_id: id };
  return addRecord({ url: rules, data: rule }, memory);
});
export const useFileApp = (options: SaveOptions<Filing>) =>
  useTimeSave((filing: Filing) => listedIn(timeQuery('/rules'), fileApp(filing)), {
    scope: rules,
    ...options,
  });

/** Cached under a separate key, so that saves don't refetch it. */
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
    staleTime: 'static',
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
export const addDevice = (data: { name: string; kind?: RecorderDevice['kind'] }) =>
  requestData<DeviceWithKey>({ url: `${time}/devices`, method: 'POST', data });
export const revokeDevice = (id: string) => requestDeletion(time + serverPath`/devices/${id}`);
export const useRevokeDevice = (id: string) => useDeletion('/devices', id);

/** The key is passed to `show` instead of being returned, since the list of saves would keep it. */
export function useAddDevice(show: (added: DeviceWithKey) => void, form: SavedForm) {
  const isShown = useIsShown();
  const add = async (name: string) => {
    if (!isShown.current) throw new Error('Its key would not be shown any more. Add it anew.');
    show(await addDevice({ name }));
  };
  return useWork(add, { changes: timeKey, form });
}
