/*
 * Connects the watch screens and the reader to the server's watch endpoints. Queries and removal
 * are hooks, while the upload is a plain function, since `WatchReader` calls it outside of React.
 */
import { apiRequest } from '#/api/apiRequest.ts';
import { remove } from '#/api/calls.ts';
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

/**
 * Consecutive reads overlap by three days, so the same night may be sent again. The signal lets a
 * cancelled read end its request too.
 */
export const uploadWatchReadings = (data: WatchReadings, signal: AbortSignal) =>
  apiRequest({ url: healthUrl('/watch/readings'), method: 'PUT', data, signal });

export const useRemoveWatchData = (onSaved: () => void) =>
  useHealthSave(() => remove(healthUrl('/watch')), { onSaved, source: 'remove watch data' });
