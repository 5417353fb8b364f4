import type { ReactNode } from 'react';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useHealthDay } from '../../client.ts';
import type { HealthDay } from '../../records.ts';
import { type RolledHeartDay, rollHeartDay } from './heartDay.ts';

interface RollingHeartDayProps {
  day: HealthDay;
  /** Identifies the height that is remembered for it. */
  name: string;
  /** Its approximate height, for the first visit. */
  guess: number;
  children: (rolled: RolledHeartDay) => ReactNode;
}

/**
 * Today as the last 24 hours, once yesterday has loaded: without it, the low, average and high would
 * differ.
 */
export function RollingHeartDay({ day, name, guess, children }: RollingHeartDayProps) {
  const now = useNow();
  const enabled = day.date === toIsoDate(now, day.timezone);
  const yesterday = useHealthDay(addDays(day.date, -1), { enabled });
  const data = enabled && !yesterday.isFetched ? undefined : rollHeartDay(day, yesterday.data, now);
  const read = { data, isError: false, refetch: yesterday.refetch };
  return (
    <Loaded read={read} loading={null} failed={name} guess={guess}>
      {children}
    </Loaded>
  );
}
