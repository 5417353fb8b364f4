/*
 * Builds two one-line summaries for the jobs overview, one of the steps that are due and one of
 * the companies that a narrow list leaves out.
 */
import { dotted } from '#/ui/kit/texts.ts';
import type { JobsOverview } from '../records.ts';
import { formatShortDate, namesOf } from '../texts.ts';

/** "Web developer · 3 Feb, 2 days late · 4 more steps due" */
export function dueStepsText({ due, due_more }: JobsOverview['today']): string {
  const [first] = due;
  if (!first) return '';
  const { job, overdue_days } = first;
  const day = job.next_action_due && formatShortDate(job.next_action_due);
  // The first step is named in full, so it is taken off the count: 2 in the list and 3 beyond it
  // leave 4 more.
  const more = due.length + due_more - 1;
  return (
    dotted(job.title, day) +
    (overdue_days === 0 ? '' : `, ${overdue_days} days late`) +
    (more > 0 ? ` · ${more} more steps due` : '')
  );
}

/** For a narrow screen, which shows only three companies. */
export function moreToDecideText(groups: JobsOverview['to_decide'], total: number): string {
  // Positions 3 to 5 follow the three companies already on screen. With a total of 8 the text says
  // 5 more, names three and ends with "and 2 more". Callers must pass a total above 3.
  const names = namesOf(groups.slice(3, 6).map(({ company }) => company));
  return `${total - 3} more to decide: ${names}${total > 6 ? ` and ${total - 6} more` : ''} →`;
}
