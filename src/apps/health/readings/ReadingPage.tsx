import type { ReactNode } from 'react';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useHealthDay } from '../client.ts';
import { FadesWhileOld } from '../FadesWhileOld.tsx';
import { appCrumbs, HealthDayFrame } from '../HealthDayFrame.tsx';
import type { HealthDay } from '../records.ts';
import { useViewedDay } from '../useViewedDay.ts';
import { WatchPermissionPrompt } from '../watch/WatchPermissionPrompt.tsx';

const frames = {
  heartRate: { title: 'Heart rate', above: appCrumbs.health },
  sleep: { title: 'Sleep' },
  steps: { title: 'Steps', above: appCrumbs.exercise },
};

export interface ReadingPageProps {
  kind: keyof typeof frames;
  children: (day: HealthDay) => ReactNode;
}

/** One kind of reading, on the day that the address names. */
export function ReadingPage({ kind, children }: ReadingPageProps) {
  const date = useViewedDay();
  // The chart in which the next day was chosen must stay under the pointer, and keep the focus.
  const read = useHealthDay(date, { keepPrevious: true });
  return (
    <HealthDayFrame {...frames[kind]} kind={kind} date={date}>
      <WatchPermissionPrompt kind={kind} />
      <Loaded read={read} loading="Loading reading…" failed="Could not load this reading." canRetry>
        {(day) => <FadesWhileOld isOld={day.date !== date}>{children(day)}</FadesWhileOld>}
      </Loaded>
    </HealthDayFrame>
  );
}
