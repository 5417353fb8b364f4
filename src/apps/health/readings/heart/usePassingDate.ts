import { startTransition, useEffect, useEffectEvent, useState } from 'react';
import { useDateParam, useSetDateParam } from '#/ui/frame/dateParam.ts';

const rest = 120;

/**
 * The selected day, for a chart that the user drags across. The first choice changes the page at once;
 * later ones are only marked, until the pointer rests. They add no steps for Back.
 */
export function usePassingDate(): [date: string, choose: (date: string) => void] {
  const viewed = useDateParam();
  const setViewed = useSetDateParam({ replace: true });
  const [passing, setPassing] = useState<string | null>(null);

  const arrive = useEffectEvent((date: string) =>
    startTransition(() => {
      if (date !== viewed) setViewed(date);
      setPassing(null);
    }),
  );
  useEffect(() => {
    if (passing === null) return;
    const timer = setTimeout(() => arrive(passing), rest);
    return () => clearTimeout(timer);
  }, [passing]);

  const choose = (date: string) => {
    if (passing === null) setViewed(date);
    setPassing(date);
  };
  return [passing ?? viewed, choose];
}
