import { apiRequest } from '#/api/apiRequest.ts';
import { remove } from '#/api/calls.ts';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import {
  type HealthQueryOptions,
  healthUrl,
  inZone,
  useHealthQuery,
  useHealthSave,
} from '../client.ts';
import type { WatchDay, WatchReadings, WatchSummary } from './records.ts';

export const useWatchSummary = () => useHealthQuery<WatchSummary>('/watch');

export const useWatchDays = (from: string, to: string, options?: HealthQueryOptions) =>
  useHealthQuery<{ days: WatchDay[] }>('/watch/days', { from, to, ...inZone() }, options);

export const uploadWatchReadings = (data: WatchReadings, signal: AbortSignal) =>
  apiRequest({ url: healthUrl('/watch/readings'), method: 'PUT', data, signal });

const watchUrl = healthUrl('/watch');

export const useRemoveWatchData = (onSaved: () => void) =>
  useHealthSave(() => remove(watchUrl), { onSaved });

/** Wherever that was pressed, and until the server has answered. */
export const useIsRemovingWatchData = () => useOnTheirWay(watchUrl).isRemoved(watchUrl);
