import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useDateParam } from '#/ui/frame/dateParam.ts';

/** The device's day; it moves on within half a minute of midnight. */
export const useToday = (): string => toIsoDate(useNow());

/** The day that the address names. Where it names none, a page left open over midnight moves on. */
export function useViewedDay(): string {
  useNow();
  return useDateParam();
}
