import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { ApiRequestConfig } from '#/api/apiRequest.ts';
import { readData, requestData } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { remove } from '#/api/calls.ts';
import type { Call } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { type ChangesOptions, useChanges } from '#/api/useChanges.ts';
import { userQuery } from '#/api/userQuery.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import type { HealthDay, HealthEvent, HealthSettings } from './records.ts';
import { refusalText } from './saveErrorText.ts';

/** All request paths of Health start with this. */
export const healthApiBase = '/api/v1/health';

export const healthQueryKeys = {
  all: ['health'],
  query: (userId: string, path: string, params: object = {}) => ['health', userId, path, params],
  /** The key of saves that change doses. The phone's medicine alarms are updated after each. */
  medicineSave: ['health', 'medicines', 'write'],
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

/** A request that changes something, and whose answer is needed. */
export const sendHealth = <T>(
  method: ApiRequestConfig['method'],
  path: string,
  data?: unknown,
  params?: Record<string, unknown>,
) => requestData<T>({ url: healthUrl(path), method, data, params });

/** Disabled while there is no path. */
export const healthQuery = <T>(path: string | null, params: object = {}, enabled = true) =>
  userQuery(
    (user) => healthQueryKeys.query(user, path ?? '', params),
    ({ signal }) => getHealth<T>(path ?? '', params, signal),
    enabled && path !== null,
  );

export interface HealthQueryOptions {
  enabled?: boolean | undefined;
}

export const useHealthQuery = <T>(
  path: string | null,
  params?: object,
  { enabled }: HealthQueryOptions = {},
) => useQuery(healthQuery<T>(path, params, enabled));

/** The address to save to. */
export const healthUrl = (path: string) => healthApiBase + path;

/** The same for a request that depends on when a day begins. */
export function healthUrlInZone(path: string): string {
  const { tz } = inZone();
  return healthUrl(path) + (tz ? `?${new URLSearchParams({ tz })}` : '');
}

/**
 * A save in Health. All of Health's queries are refetched after it. One that changes doses needs the
 * `mutationKey` of `healthQueryKeys.medicineSave`.
 */
export const useHealthSave = appSave({ changes: healthQueryKeys.all, reasonOf: refusalText });

/** The same for a record whose changes are shown at once. */
export const useHealthChanges = <Value extends object, Sent>(
  read: Value,
  callOf: (sent: Sent) => Call,
  options: Omit<ChangesOptions<Value, Sent>, 'changes'>,
) => useChanges(read, callOf, { changes: healthQueryKeys.all, reasonOf: refusalText, ...options });

/**
 * A symptom is sent whole, with its place among the others, and takes no remedy before an episode begins or after it
 * has ended: all these saves wait for each other.
 */
export const symptomsScope = healthUrl('/symptoms');

export const dayPath = (day: string) => serverPath`/days/${day}`;

export const healthDayQuery = (day: string) => healthQuery<HealthDay>(dayPath(day), inZone());

export const useHealthDay = (day: string, options?: HealthQueryOptions) =>
  useHealthQuery<HealthDay>(dayPath(day), inZone(), options);

/** With the last day until another one is read. The library's `keepPreviousData` ends with a failure. */
export function useLastDay(read: UseQueryResult<HealthDay>): UseQueryResult<HealthDay> {
  const [last, setLast] = useState(read.data);
  if (read.data && read.data !== last) setLast(read.data);
  return { ...read, data: read.data ?? last } as typeof read;
}

export const useHealthDays = (from: string, to: string, options?: HealthQueryOptions) =>
  useHealthQuery<{ days: HealthDay[] }>('/days', { from, to, ...inZone() }, options);

/** A list with one that was just added, for those who can't read it again. */
export const withNew = <One extends { uuid: string | null }>(all: readonly One[], added: One) => [
  ...all.filter(({ uuid }) => uuid !== added.uuid),
  added,
];

export const eventPath = (uuid: string) => serverPath`/events/${uuid}`;

export const healthEventQuery = (uuid: string | undefined) =>
  healthQuery<HealthEvent>(uuid ? eventPath(uuid) : null);

export const useHealthEvent = (uuid: string | undefined) => useQuery(healthEventQuery(uuid));

/** An event changed by `to`, for `changeVersion`. */
export const changedEvent = <Event extends HealthEvent>(from: Event, to: object) => ({
  url: healthUrl(eventPath(from.uuid)),
  from,
  to,
  read: () => getHealth<Event>(eventPath(from.uuid)),
});

export const removeEvent = (uuid: string) => remove(healthUrl(eventPath(uuid)));

export const healthSettingsQuery = () => healthQuery<HealthSettings>('/settings');

export const useHealthSettings = () => useQuery(healthSettingsQuery());
