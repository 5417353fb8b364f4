import { areaOf, type TimeCategoryIndex } from '../categories.ts';
import { formatTracked } from '../formats.ts';
import type { TimeCategory, TimeReport } from '../records.ts';

type Total = Pick<TimeReport, 'total_seconds'>;

export function weekSummaryText(week: Total, before?: Total): string {
  const tracked = `${formatTracked(week.total_seconds)} tracked`;
  if (!before?.total_seconds) return tracked;
  const more = week.total_seconds - before.total_seconds;
  if (Math.abs(more) < 60) return `${tracked} · the same as the week before`;
  return `${tracked} · ${formatTracked(Math.abs(more))} ${more > 0 ? 'more' : 'less'} than the week before`;
}

/** Future days aren't included. */
export function weekAverage({ days, total_seconds }: TimeReport, today: string) {
  const counted = Math.max(1, days.filter(({ date }) => date <= today).length);
  return { counted, seconds: Math.round(total_seconds / counted) };
}

export interface AreaGroup {
  id: string;
  label: string;
  area: TimeCategory | undefined;
  seconds: number;
  activities: { id: string; label: string; seconds: number }[];
}

export function groupByArea(report: TimeReport, index: TimeCategoryIndex): AreaGroup[] {
  const groups = new Map<string, AreaGroup>();
  for (const { category_id, seconds } of report.categories) {
    const area = areaOf(index, category_id);
    const id = area?.id ?? category_id;
    const group = groups.get(id) ?? {
      id,
      label: area?.name ?? 'Unknown category',
      area,
      seconds: 0,
      activities: [],
    };
    const activity = category_id === id ? undefined : index.byId.get(category_id);
    group.seconds += seconds;
    group.activities.push({ id: category_id, label: activity?.name ?? 'No activity', seconds });
    groups.set(id, group);
  }
  const mostFirst = (a: { seconds: number }, b: { seconds: number }) => b.seconds - a.seconds;
  for (const group of groups.values()) group.activities.sort(mostFirst);
  return [...groups.values()].sort(mostFirst);
}
