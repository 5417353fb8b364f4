/*
 * Turns the kind and details of an activity entry into one line of text. The details vary by kind
 * and may lack any field, so missing values get a fallback. The wording for relations is exported
 * on its own as well.
 */
import { formatDayLabel, isCalendarDay, toIsoDate } from '#/ui/dates/dates.ts';
import type { IssueActivity } from '../records.ts';

export function activityEntryText({
  kind,
  details,
}: Pick<IssueActivity, 'kind' | 'details'>): string {
  const { from, to, name = '', identifier, title, excerpt } = details;
  // A missing side reads "None", so a first priority gives "Priority: None → High".
  const change = `${from ?? 'None'} → ${to ?? 'None'}`;
  // The identifier wins over the title, as in "AB-7 · Blocks".
  const link = `${identifier ?? title ?? 'note'} · ${details.relation === 'note' ? 'Note' : relationText(details)}`;
  const texts = new Map([
    ['created', 'Issue created'],
    ['edited', 'Title or description edited'],
    ['status_changed', change],
    ['priority_changed', `Priority: ${change}`],
    ['type_changed', `Type: ${change}`],
    ['parent_changed', `Parent: ${change}`],
    ['project_changed', `Project: ${change}`],
    ['staged', 'Staged · Added to the board'],
    ['unstaged', 'Removed from the board'],
    ['comment_added', `Comment · ${excerpt ?? ''}`],
    ['attachment_added', `${name} attached`],
    ['attachment_removed', `${name} removed`],
    ['link_added', `Linked to ${link}`],
    ['link_removed', `Unlinked ${link}`],
    ['schedule_changed', `When: ${formatActivityValue(from)} → ${formatActivityValue(to)}`],
    ['reminders_changed', 'Reminders or repeat edited'],
    ['followup_added', `From this visit: ${name} · ${identifier ?? ''}`],
  ]);
  // A kind without a text is shown by its own name, so "board_renamed" would read "board renamed".
  return texts.get(kind) ?? kind.replaceAll('_', ' ');
}

export function relationText({
  relation,
  direction,
}: {
  relation?: string;
  direction?: string;
}): string {
  if (relation !== 'depends_on') return 'Related to';
  // An incoming dependency means that the other issue waits for this one, hence "Blocks".
  return direction === 'incoming' ? 'Blocks' : 'Depends on';
}

/** "2026-03-09 14:30 (Europe/Berlin)" becomes "Mon 9 Mar 14:30"; a rough date stays as it is. */
function formatActivityValue(value: unknown): string {
  const text = String(value ?? 'None');
  // Without a match the fallback to an empty array leaves the day undefined, and the text is
  // returned unchanged. The part in brackets is matched but not captured, so the time zone is
  // dropped.
  const [, day, time] = /^(\d{4}-\d\d-\d\d)(?: (\d\d:\d\d))?(?: [([].*[)\]])?$/.exec(text) ?? [];
  if (!day || !isCalendarDay(day)) return text;
  const year = day.slice(0, 4);
  // The year is added only when it isn't the current one. Unused parts are false or undefined, and
  // the filter removes them before joining.
  return [formatDayLabel(day), !toIsoDate().startsWith(year) && year, time]
    .filter(Boolean)
    .join(' ');
}
