import { formatDayLabel } from '#/ui/dates/dates.ts';
import type { IssueWhen } from '../records.ts';

type IssueDate = Pick<IssueWhen, 'scheduled_on' | 'scheduled_time' | 'rough_when'>;

export const timeOf = ({ scheduled_time }: IssueDate): string => scheduled_time?.slice(0, 5) ?? '';

/** "Mon 9 Mar · 14:30", or the rough date, which may be empty. */
export function dateText(date: IssueDate): string {
  const day = date.scheduled_on ? formatDayLabel(date.scheduled_on) : date.rough_when;
  return [day, timeOf(date)].filter(Boolean).join(' · ');
}
