import type { ReactNode } from 'react';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useHealthDay } from '../../client.ts';
import type { HealthDay } from '../../records.ts';
import { type RolledHeartDay, rollHeartDay } from './heartDay.ts';

interface RollingHeartDayProps {
  day: HealthDay;
  /** What is drawn of it, which tells its room from the others'. */
  name: string;
  /** About its height, for the first visit. */
  guess: number;
  children: (rolled: RolledHeartDay) => ReactNode;
}

/**
 * Today as the last 24 hours, once yesterday is known: without it the low, the average and the high
 * would be others.
 */
export function RollingHeartDay({ day, name, guess, children }: RollingHeartDayProps) {
  const now = useNow();
  const enabled = day.date === toIsoDate(now, day.timezone);
  const yesterday = useHealthDay(addDays(day.date, -1), { enabled });
  const data = yesterday.isLoading ? undefined : rollHeartDay(day, yesterday.data, now);
  const read = { data, isError: false, refetch: yesterday.refetch };
  return (
    <Loaded read={read} loading={null} failed={name} guess={guess}>
      {children}
    </Loaded>
  );
}
