/*
 * Treats some issues as visits, which have things to do before and after them. A thing to do is an
 * issue itself: either it carries `task` with the visit's id and a phase, or the visit names it in
 * `linked_ids`, which counts as before. Both ways meet in `tasksOf`, and `withReadiness` derives a
 * visit's state from them each time, so readiness is never stored. The functions further down
 * create or link such issues and write to the activity of the visit they start from.
 */
import {
  defaultIssueTypeId,
  type FollowUpKind,
  type Issue,
  type IssueState,
  type IssueTasks,
  isAppointment,
  type Readiness,
  type TaskPhase,
  typeNamed,
} from '#/apps/issues/records.ts';
import { Refusal } from '../family.ts';
import { record } from './activity.ts';
import { createIssue, nextOf } from './issues.ts';
import { issueTypes, statusIds } from './setup.ts';
import type { StoredIssue, Tracker } from './stored.ts';

/** Adds to each issue whether it is ready. */
export function withReadiness(tracker: Tracker, issues: StoredIssue[]): (Issue & Readiness)[] {
  // Collected once for the whole list; otherwise each issue would go through all the others again.
  const tasks = allTasks(tracker);
  return issues.map((issue) => {
    const before = tasksOf(tracker, issue, 'before', tasks);
    const before_done = before.filter((task) => task.status_id === statusIds.done).length;
    const visit = tracker.issues.get(issue.task?.visit_id ?? '');
    // With nothing to do before it, 0 equals 0 and the visit counts as prepared. Three tasks with
    // two done give 2 of 3 and 'not_ready', provided that it has a day.
    return {
      ...issue,
      state: stateOf(issue, before_done === before.length),
      before_done,
      before_total: before.length,
      task_for: visit ? { name: visit.name } : null,
    };
  });
}

/**
 * The order decides: a closed issue is done or cancelled even without a day, and one without a day
 * is 'to_book' even if all is prepared.
 */
function stateOf({ status_id, scheduled_on }: Issue, isPrepared: boolean): IssueState {
  if (status_id === statusIds.done) return 'done';
  if (status_id === statusIds.cancelled) return 'cancelled';
  if (!scheduled_on) return 'to_book';
  return isPrepared ? 'ready' : 'not_ready';
}

/** By day, and within a day by time. */
export function datedBetween(issues: StoredIssue[], start: string, end: string): StoredIssue[] {
  // Days and times are compared as text. An issue without a time ends after the space and so comes
  // before the timed ones of its day.
  const moment = (issue: Issue) => `${issue.scheduled_on} ${issue.scheduled_time ?? ''}`;
  // Both ends of the range are included. `filter` makes a new array, so sorting leaves the
  // caller's list as it was.
  return issues
    .filter(({ scheduled_on: day }) => day !== null && day >= start && day <= end)
    .sort((one, other) => moment(one).localeCompare(moment(other)));
}

export const stillToBook = (tracker: Tracker, issues: StoredIssue[]): StoredIssue[] =>
  issues.filter(
    (issue) => !issue.scheduled_on && !issue.closed_at && isAppointment(issue, issueTypes(tracker)),
  );

const allTasks = (tracker: Tracker) => tracker.issues.list().filter((issue) => issue.task);

/** A cancelled one is no longer to be done, and doesn't prevent a visit from being ready. */
function tasksOf(tracker: Tracker, visit: StoredIssue, phase: TaskPhase, all: StoredIssue[]) {
  const own = all.filter(({ task }) => task?.visit_id === visit.id && task.phase === phase);
  // Linked issues exist only for the phase before a visit.
  const linkedIds = phase === 'before' ? (visit.linked_ids ?? []) : [];
  // An id whose issue no longer exists yields an empty list and drops out, so a deleted issue
  // doesn't hold the visit back.
  return [...own, ...linkedIds.flatMap((id) => tracker.issues.get(id) ?? [])].filter(
    (task) => task.status_id !== statusIds.cancelled,
  );
}

export function thingsToDo(tracker: Tracker, visit: StoredIssue): IssueTasks {
  const of = (phase: TaskPhase) =>
    withReadiness(tracker, tasksOf(tracker, visit, phase, allTasks(tracker)));
  // `linked_ids` is passed on as stored, so it may also hold ids of cancelled or deleted issues
  // that `before` leaves out.
  return { before: of('before'), after: of('after'), linked_ids: visit.linked_ids ?? [] };
}

export function addTask(
  tracker: Tracker,
  visit: StoredIssue,
  task: { name: string; phase: TaskPhase; scheduled_on: string | null },
  origin: Partial<StoredIssue> = {},
): StoredIssue {
  const { name, phase, scheduled_on } = task;
  // `parent_id` replaces the null from `madeFrom`, so the task also hangs below its visit.
  // `origin` is spread last and can override the fields before it.
  return createIssue(
    tracker,
    { ...madeFrom(visit, name, defaultIssueTypeId(issueTypes(tracker))), parent_id: visit.id },
    { scheduled_on, task: { visit_id: visit.id, phase }, ...origin },
  );
}

/**
 * What a new issue takes over from the visit is its project and time zone. The rest starts fresh,
 * with no parent.
 */
const madeFrom = (visit: Issue, name: string, issue_type_id: number | null) => ({
  name,
  description: '',
  priority: 'medium' as const,
  project_id: visit.project_id,
  status_id: statusIds.toDo,
  parent_id: null,
  issue_type_id,
  timezone: visit.timezone,
});

export function linkTask(tracker: Tracker, visit: StoredIssue, target: StoredIssue): void {
  const linked_ids = visit.linked_ids ?? [];
  if (target.id === visit.id) throw new Refusal(409, 'A visit cannot wait for itself.');
  if (target.status_id === statusIds.cancelled) {
    throw new Refusal(409, `${target.identifier} is cancelled.`);
  }
  // This applies to both phases. It also keeps an issue from being counted twice in `tasksOf`,
  // once as the visit's own and once as linked.
  if (target.task?.visit_id === visit.id) {
    throw new Refusal(409, `${target.identifier} is already a thing to do for this visit.`);
  }
  // The first answer may have been lost, so that the user has tried again.
  if (linked_ids.includes(target.id)) return;
  // Only the visit is changed; the target doesn't learn that something waits for it.
  tracker.issues.save(visit.id, { ...visit, linked_ids: [...linked_ids, target.id] });
  const details = { identifier: target.identifier, relation: 'depends_on', direction: 'outgoing' };
  record(tracker, visit, 'link_added', details);
}

export function addFollowUp(
  tracker: Tracker,
  visit: StoredIssue,
  kind: FollowUpKind,
  name: string,
) {
  const origin = { origin_id: visit.id, origin_kind: kind };
  // These are functions so that only the chosen kind creates anything.
  const make = {
    // The task belongs to the following visit, as something to do before it, but `origin_id` still
    // names the visit it came from. `origin_kind` is replaced, so it differs from the requested
    // kind.
    next_visit: () =>
      addTask(
        tracker,
        nextOf(tracker, visit),
        { name, phase: 'before', scheduled_on: null },
        { ...origin, origin_kind: 'next_visit_item' },
      ),
    // Makes a separate appointment, neither a child nor a task of this visit. If no type has that
    // name, it is created without one.
    doctor: () => {
      const type = typeNamed('appointment', issueTypes(tracker));
      return createIssue(tracker, madeFrom(visit, name, type?.id ?? null), origin);
    },
    task: () => addTask(tracker, visit, { name, phase: 'after', scheduled_on: null }, origin),
  };
  const made = make[kind]();
  record(tracker, visit, 'followup_added', { name, identifier: made.identifier });
  return made;
}
