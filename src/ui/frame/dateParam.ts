import { useCallback } from 'react';
import { useSearchParams } from 'react-router';
import { isCalendarDay, toIsoDate } from '#/ui/dates/dates.ts';

/** The day in the URL's `?date=`; today if there is none, or if it is invalid or in the future. */
export function useDateParam(): string {
  const [search] = useSearchParams();
  return dayOfParam(search.get('date'), toIsoDate());
}

/** Returns a setter for that day, which keeps the other parameters of the URL. */
export function useSetDateParam({ replace = false } = {}): (day: string) => void {
  const [, setSearch] = useSearchParams();
  return useCallback(
    (day) =>
      setSearch(
        (search) => {
          const next = new URLSearchParams(search);
          if (day === toIsoDate()) next.delete('date');
          else next.set('date', day);
          return next;
        },
        { replace },
      ),
    [setSearch, replace],
  );
}

export function dayOfParam(value: string | null, today: string): string {
  return value && isCalendarDay(value) && value <= today ? value : today;
}
