import { apiRequest } from '#/api/apiRequest.ts';
import {
  deleteHealth,
  type HealthQueryOptions,
  healthApiBase,
  inZone,
  useHealthQuery,
} from '../client.ts';
import type { WatchDay, WatchReadings, WatchSummary } from './records.ts';

export const useWatchSummary = () => useHealthQuery<WatchSummary>('/watch');

export const useWatchDays = (from: string, to: string, options?: HealthQueryOptions) =>
  useHealthQuery<{ days: WatchDay[] }>('/watch/days', { from, to, ...inZone() }, options);

export const uploadWatchReadings = (data: WatchReadings, signal: AbortSignal) =>
  apiRequest({ url: `${healthApiBase}/watch/readings`, method: 'PUT', data, signal });

export const removeWatchData = () => deleteHealth('/watch');
