import { useNow } from '#/ui/dates/useNow.ts';
import { useDateParam } from '#/ui/frame/dateParam.ts';

/** The day in the address. Without one it is today, also on a page that is left open past midnight. */
export function useViewedDay(): string {
  useNow();
  return useDateParam();
}
