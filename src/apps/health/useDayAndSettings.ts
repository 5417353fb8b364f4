import { type DayOptions, useHealthDay, useHealthSettings } from './client.ts';

/** A day and the settings needed to show it, as one query for `Loaded`. */
export function useDayAndSettings(date: string, options?: DayOptions) {
  const day = useHealthDay(date, options);
  const settings = useHealthSettings();
  return {
    data: day.data && settings.data && { day: day.data, settings: settings.data },
    isError: day.isError || settings.isError,
    refetch: () => Promise.all([day.refetch(), settings.refetch()]),
  };
}
