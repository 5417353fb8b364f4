import type { UseQueryResult } from '@tanstack/react-query';
import { useHealthSettings } from './client.ts';
import type { HealthDay } from './records.ts';

/** A day and the settings needed to show it, as one query for `Loaded`. */
export function useDayAndSettings(day: UseQueryResult<HealthDay>) {
  const settings = useHealthSettings();
  return {
    data: day.data && settings.data && { day: day.data, settings: settings.data },
    isError: day.isError || settings.isError,
    refetch: () => Promise.all([day.refetch(), settings.refetch()]),
  };
}
