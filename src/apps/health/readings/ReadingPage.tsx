import type { ReactNode } from 'react';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useHealthDay, useLastDay } from '../client.ts';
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

/** The page for one kind of reading, on the day in the address. */
export function ReadingPage({ kind, children }: ReadingPageProps) {
  const date = useViewedDay();
  // The chart must stay under the pointer, and keep the focus, when another day is selected in it.
  const read = useLastDay(useHealthDay(date));
  return (
    <HealthDayFrame {...frames[kind]} kind={kind} date={date}>
      <WatchPermissionPrompt kind={kind} />
      <Loaded read={read} loading="Loading reading…" failed="Could not load this reading." canRetry>
        {children}
      </Loaded>
    </HealthDayFrame>
  );
}
