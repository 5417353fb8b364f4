import { useCallback } from 'react';
import { useSearchParams } from 'react-router';
import { isCalendarDay, toIsoDate } from '#/ui/dates/dates.ts';

/** The day that the address names with `?date=`; today when it names none, a later or no real day. */
export function useDateParam(): string {
  const [search] = useSearchParams();
  return dayOfParam(search.get('date'), toIsoDate());
}

/** Gives a setter of that day, which leaves the rest of the address's query as it is. */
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
