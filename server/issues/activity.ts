/*
 * Records what happens to issues and sums it up for the overview. Entries are stored with only the
 * id of their issue, and its details are added when they are shown. The overview sorts the entries
 * once and then walks through them day by day, counting all activity per day and finished issues
 * per week.
 */
import type { Issue, IssueActivity, IssuesOverview } from '#/apps/issues/records.ts';
import { daysFrom, mondayOf } from '#/ui/dates/calendar.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { boundsOfDay, dayIn } from '../days.ts';
import { found } from '../family.ts';
import type { StoredActivity, Tracker } from './stored.ts';

export function record(
  tracker: Tracker,
  issue: Issue,
  kind: string,
  details: IssueActivity['details'] = {},
): void {
  const id = tracker.activity.nextId();
  tracker.activity.save(id, { id, issue_id: issue.id, kind, details, created_at: tracker.now() });
}

/** The activity on these issues, newest first. */
export function activityOf(tracker: Tracker, issues: Issue[]): StoredActivity[] {
  const ids = new Set(issues.map(({ id }) => id));
  // Reversing first matters for entries with equal times: the sort is stable and leaves them in
  // reversed store order.
  return tracker.activity
    .list()
    .filter((entry) => ids.has(entry.issue_id))
    .reverse()
    .sort((one, other) => Date.parse(other.created_at) - Date.parse(one.created_at));
}

export function shownActivity(tracker: Tracker, stored: StoredActivity): IssueActivity {
  const { issue_id, ...entry } = stored;
  // Read at the time of showing, so older entries carry the issue's present name and type.
  const { identifier, name, issue_type_id } = found(tracker.issues.get(issue_id), 'Issue');
  return { ...entry, issue: { identifier, title: name, issue_type_id } };
}

const weeks = 26;

export function overviewOf(tracker: Tracker, issues: Issue[]): IssuesOverview {
  const today = dayIn(tracker.now(), tracker.zone);
  // The year is shown in columns of seven days: starting on a Monday, each row is one weekday.
  const first = mondayOf(addDays(today, -364));
  const entries = activityOf(tracker, issues);
  // 364 days ago was the same weekday as today, so the range holds 53 Mondays. On a Wednesday it
  // starts 366 days back, and of the 371 days the last 4, Thursday to Sunday, are dropped as
  // future.
  const days = daysFrom(first, 53 * 7).filter((day) => day <= today);
  const finished = new Map<string, Set<number>>();
  const daily_activity = days.map((date) => {
    const { start, end } = boundsOfDay(date, tracker.zone);
    let count = 0;
    // The oldest are at the end of the list.
    for (let entry = entries.at(-1); entry && entry.created_at < end; entry = entries.at(-1)) {
      // Takes entries off the list that `activityOf` built, not out of the store. An entry at or
      // after the end of this day stays for a later one.
      entries.pop();
      // Entries from before the first day are removed here without being counted.
      if (entry.created_at < start) continue;
      count += 1;
      if (entry.kind !== 'status_changed' || entry.details.to !== 'Done') continue;
      const week = mondayOf(date);
      // A set of issue ids, so an issue that is moved to Done twice in one week counts once. In
      // two different weeks it counts in both.
      finished.set(week, (finished.get(week) ?? new Set<number>()).add(entry.issue_id));
    }
    return { date, count };
  });
  // The days start on a Monday, so every seventh is one too and matches the keys of `finished`.
  // The last 26 include the current week, and weeks without finished issues get 0.
  const weekly_done = days
    .filter((_, index) => index % 7 === 0)
    .slice(-weeks)
    .map((date) => ({ date, count: finished.get(date)?.size ?? 0 }));
  return { weekly_done, daily_activity };
}
