import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import {
  readData,
  requestData,
  requestDeletion,
  useWrite,
  type WriteOptions,
  type WriteRequest,
} from '#/api/appData.ts';
import { changeNewest, remove } from '#/api/calls.ts';
import { keptWrite } from '#/api/keptWrites.ts';
import type { Edit } from '#/api/merging.ts';
import { onNewest } from '#/api/newest.ts';
import { attempt, type Call, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SaveOptions, useSave } from '#/api/useSave.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import type {
  HealthDay,
  HealthEvent,
  HealthEventChange,
  HealthSettings,
  NewHealthEvent,
} from './records.ts';
import { refusalText } from './saveErrorText.ts';

/** All request paths of Health start with this. */
export const healthApiBase = '/api/v1/health';

export const healthQueryKeys = {
  all: ['health'],
  query: (userId: string, path: string, params: object = {}) => ['health', userId, path, params],
  /** The key of writes that change doses. The phone's medicine alarms are updated after each. */
  medicineWrite: ['health', 'medicines', 'write'],
} as const;

/** The parameters of a request whose answer depends on when a day begins. */
export function inZone() {
  // Looking up the zone is slow, and dozens of queries need it in one render.
  if (!zoneJustNow) queueMicrotask(forgetZone);
  zoneJustNow ??= { tz: deviceTimeZone() };
  return zoneJustNow;
}

let zoneJustNow: Readonly<{ tz: string | undefined }> | undefined;

function forgetZone(): void {
  zoneJustNow = undefined;
}

export const getHealth = <T>(path: string, params: object = {}, signal?: AbortSignal) =>
  readData<T>(healthApiBase + path, signal, params);

/** A write whose answer is a record. */
export const sendHealth = <T>(...request: HealthRequest) => requestData<T>(configOf(...request));

/** A write whose answer isn't used. */
export const tellHealth = (...request: HealthRequest) => apiRequest<unknown>(configOf(...request));

export const deleteHealth = (path: string) => requestDeletion(healthApiBase + path);

type HealthRequest = [
  method: ApiRequestConfig['method'],
  path: string,
  data?: unknown,
  params?: Record<string, unknown>,
];

function configOf(...[method, path, data, params]: HealthRequest): ApiRequestConfig {
  return { url: healthApiBase + path, method, data, params };
}

/** Disabled while there is no path. */
export const healthQuery = <T>(path: string | null, params: object = {}, enabled = true) =>
  userQuery(
    (user) => healthQueryKeys.query(user, path ?? '', params),
    ({ signal }) => getHealth<T>(path ?? '', params, signal),
    enabled && path !== null,
  );

export interface HealthQueryOptions {
  enabled?: boolean | undefined;
  /** Keeps showing the last answer while another key loads. */
  keepPrevious?: boolean | undefined;
  /** Refetches at this interval, in ms. */
  interval?: number | undefined;
}

export const useHealthQuery = <T>(
  path: string | null,
  params?: object,
  { enabled, keepPrevious, interval }: HealthQueryOptions = {},
) =>
  useQuery({
    ...healthQuery<T>(path, params, enabled),
    placeholderData: keepPrevious ? keepPreviousData : undefined,
    refetchInterval: interval,
  });

/** The address to save to. */
export const healthUrl = (path: string) => healthApiBase + path;

/** The same for a request that depends on when a day begins. */
export function healthUrlInZone(path: string): string {
  const { tz } = inZone();
  return healthUrl(path) + (tz ? `?${new URLSearchParams({ tz })}` : '');
}

export type HealthSave<Sent = void, Answered = unknown> = Partial<SaveOptions<Sent, Answered>>;

/**
 * A save in Health. All of Health's queries are refetched after it. One that changes doses needs the
 * `mutationKey` of `healthQueryKeys.medicineWrite`.
 */
export const useHealthSave = <Sent = void, Answered = unknown>(
  callOf: (sent: Sent) => Call<Answered>,
  options: HealthSave<Sent, Answered> = {},
) => useSave(callOf, { changes: healthQueryKeys.all, reasonOf: refusalText, ...options });

export interface HealthMutationOptions<Sent, Answered>
  extends Partial<Omit<WriteOptions<Sent, Answered>, 'mutationKey' | 'networkMode'>> {
  medicineWrite?: boolean | undefined;
}

/**
 * A write in Health. All of Health's queries are refetched after it, even if it fails. Without a
 * connection a `keptWrite` waits; any other write fails at once.
 */
export function useHealthMutation<Sent = void, Answered = unknown>(
  request: WriteRequest<Sent, Answered>,
  { medicineWrite, ...options }: HealthMutationOptions<Sent, Answered> = {},
) {
  return useWrite(request, {
    changes: healthQueryKeys.all,
    rereadsAfterFailure: true,
    rereadsOncePerBurst: true,
    mutationKey: medicineWrite ? healthQueryKeys.medicineWrite : undefined,
    reasonOf: refusalText,
    ...options,
  });
}

const dayPath = (day: string) => serverPath`/days/${day}`;

export const healthDayQuery = (day: string) => healthQuery<HealthDay>(dayPath(day), inZone());

export const useHealthDay = (day: string, options?: HealthQueryOptions) =>
  useHealthQuery<HealthDay>(dayPath(day), inZone(), options);

export const useHealthDays = (from: string, to: string, options?: HealthQueryOptions) =>
  useHealthQuery<{ days: HealthDay[] }>('/days', { from, to, ...inZone() }, options);

export const setDayCount = keptWrite(
  'health/day-count',
  ({ date, kind, count }: { date: string; kind: 'coffee'; count: number }) =>
    tellHealth('PUT', `${dayPath(date)}/${kind}`, { count, source: 'app' }, inZone()),
);

export const eventPath = (uuid: string) => serverPath`/events/${uuid}`;

export const healthEventQuery = (uuid: string | undefined) =>
  healthQuery<HealthEvent>(uuid ? eventPath(uuid) : null);

export const useHealthEvent = (uuid: string | undefined) => useQuery(healthEventQuery(uuid));

/** Finds an event created by a press. Typed times are whole minutes, which two events may share. */
export async function findPressedEvent({ type, started_at = '' }: Partial<NewHealthEvent>) {
  const instant = Date.parse(started_at);
  if (!(instant % 60_000)) return undefined;
  const { events } = await getHealth<HealthDay>(dayPath(toIsoDate(instant)), inZone());
  return events.find((event) => event.type === type && Date.parse(event.started_at) === instant);
}

export const createHealthEvent = keptWrite(
  'health/add-event',
  (event: NewHealthEvent) => sendHealth<HealthEvent>('POST', '/events', event),
  findPressedEvent,
);

export const updateHealthEvent = keptWrite(
  'health/change-event',
  ({ uuid, ...change }: HealthEventChange & { uuid: string }) =>
    sendHealth<HealthEvent>('PATCH', eventPath(uuid), change),
);

export const deleteHealthEvent = keptWrite('health/delete-event', ({ uuid }: { uuid: string }) =>
  deleteHealth(eventPath(uuid)),
);

type EventFields = Pick<HealthEvent, 'started_at' | 'ended_at'> & { details: object };

/** Changes some fields of an event, or some of its details. */
export const changeEvent = sender(
  'health/event',
  ({ uuid, ...edit }: Edit<Partial<EventFields>> & { uuid: string }, memory) =>
    changeNewest<EventFields & Pick<HealthEvent, 'revision'>, HealthEvent>(
      {
        read: () => getHealth<HealthEvent>(eventPath(uuid)),
        put: (event) => {
          const fields = Object.keys(edit.to) as (keyof EventFields)[];
          const changed = Object.fromEntries(fields.map((field) => [field, event[field]]));
          const data = { expected_revision: event.revision, ...changed };
          return attempt(memory, { url: healthUrl(eventPath(uuid)), method: 'PATCH', data });
        },
      },
      edit,
      memory,
    ),
);

export const removeEvent = (uuid: string) => remove(healthUrl(eventPath(uuid)));

export const healthSettingsQuery = () => healthQuery<HealthSettings>('/settings');

export const useHealthSettings = () => useQuery(healthSettingsQuery());

export const healthSettingsRecord = {
  read: () => getHealth<HealthSettings>('/settings'),
  put: (settings: HealthSettings) => sendHealth<HealthSettings>('PUT', '/settings', settings),
};

export const saveHealthSettings = keptWrite(
  'health/settings',
  onNewest(healthSettingsRecord),
  true,
);
