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
import { keptWrite } from '#/api/keptWrites.ts';
import { onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import type {
  HealthDay,
  HealthEvent,
  HealthEventChange,
  HealthSettings,
  NewHealthEvent,
} from './records.ts';
import { refusalText } from './saveErrorText.ts';

/** Every path of Health's calls follows this. */
export const healthApiBase = '/api/v1/health';

export const healthQueryKeys = {
  all: ['health'],
  query: (userId: string, path: string, params: object = {}) => ['health', userId, path, params],
  /** Of the writes that change doses: after each the phone's medicine alarms follow. */
  medicineWrite: ['health', 'medicines', 'write'],
} as const;

/** For a call whose answer depends on where a day begins. */
export function inZone() {
  // Asking takes a while, and the dozens of reads of one drawing all ask.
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

/** A write whose answer nobody reads. */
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

/** Without a path it waits. */
export const healthQuery = <T>(path: string | null, params: object = {}, enabled = true) =>
  userQuery(
    (user) => healthQueryKeys.query(user, path ?? '', params),
    ({ signal }) => getHealth<T>(path ?? '', params, signal),
    enabled && path !== null,
  );

export interface HealthQueryOptions {
  enabled?: boolean | undefined;
  /** The last answer stays on view while another key loads. */
  keepPrevious?: boolean | undefined;
  /** Reads again every so many ms. */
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

export interface HealthMutationOptions<Sent, Answered>
  extends Partial<Omit<WriteOptions<Sent, Answered>, 'mutationKey' | 'networkMode'>> {
  medicineWrite?: boolean | undefined;
}

/**
 * A write of Health. Whether it succeeds or fails, all of Health is read again. Without a connection a
 * `keptWrite` waits; any other fails at once.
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

/** Two may share a time that was typed, which is a whole minute; none share the instant of a press. */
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

export const healthSettingsQuery = () => healthQuery<HealthSettings>('/settings');

export const useHealthSettings = () => useQuery(healthSettingsQuery());

export const healthSettingsRecord = {
  read: () => getHealth<HealthSettings>('/settings'),
  put: (settings: HealthSettings) => sendHealth<HealthSettings>('PUT', '/settings', settings),
};

export const saveHealthSettings = keptWrite('health/settings', onNewest(healthSettingsRecord));
