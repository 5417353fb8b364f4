import type { ReactNode } from 'react';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';
import { useHealthDay } from './client.ts';
import { useViewedDay } from './useViewedDay.ts';

/** A day's own figures. They fade if the next day takes long to load, and go if it can't be read. */
export function FadesWhileOld({ date, children }: { date: string; children: ReactNode }) {
  const { data, errorUpdateCount: failures } = useHealthDay(useViewedDay());
  const isOld = data?.date !== date;
  const isLate = useDebouncedValue(isOld, 400) && isOld;
  const look = { opacity: 0.4, visibility: failures ? ('hidden' as const) : undefined };
  return (
    <div aria-busy={isLate} style={isLate ? look : undefined}>
      {children}
    </div>
  );
}
