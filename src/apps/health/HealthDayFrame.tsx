import type { ReactNode } from 'react';
import { useLocation } from 'react-router';
import { formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import type { Breadcrumb } from '#/ui/frame/breadcrumbs.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import type { HealthType } from './healthTypes.ts';

/**
 * The breadcrumbs that can come before a page about a day. Sleep's page, the first of its entry, has
 * none.
 */
export const appCrumbs = {
  health: { label: 'Health', path: '/health' },
  water: { label: 'Water', path: '/water', icon: 'health:water' },
  exercise: { label: 'Exercise', path: '/exercise' },
} satisfies Record<string, Breadcrumb>;

export interface HealthDayFrameProps {
  above?: Breadcrumb | undefined;
  title: string;
  kind: HealthType;
  date: string;
  children: ReactNode;
}

/** The frame of a page about one day. On any day but today, its title links back to today. */
export function HealthDayFrame({ above, title, kind, date, children }: HealthDayFrameProps) {
  const { pathname } = useLocation();
  const today = toIsoDate();
  const page = { label: title, icon: `health:${kind}` };
  const steps =
    date === today ? [page] : [{ ...page, path: pathname }, { label: dayCrumb(date, today) }];
  return (
    <PageFrame instrument breadcrumbs={above ? [above, ...steps] : steps}>
      {children}
    </PageFrame>
  );
}

function dayCrumb(date: string, today: string): string {
  const year = date.slice(0, 4);
  return today.startsWith(year) ? formatDayLabel(date) : `${formatDayLabel(date)} ${year}`;
}
