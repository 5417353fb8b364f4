/*
 * Queries `/trends` for the two given bounds, merging in what `inZone` returns.
 */
import { inZone, useHealthQuery } from '../client.ts';
import type { HealthTrends } from './records.ts';

export const useHealthTrends = (from: string, to: string) =>
  useHealthQuery<HealthTrends>('/trends', { from, to, ...inZone() });
