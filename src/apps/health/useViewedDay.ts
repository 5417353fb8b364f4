import { useNow } from '#/ui/dates/useNow.ts';
import { useDateParam } from '#/ui/frame/dateParam.ts';

/** The day that the address names. Where it names none, a page left open over midnight moves on. */
export function useViewedDay(): string {
  useNow();
  return useDateParam();
}
