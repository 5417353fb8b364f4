/*
 * Holds the rules for creating, changing, scheduling, staging, moving and deleting issues, working
 * on the tracker it is given. A change is checked first, then applied to a copy, recorded in the
 * activity and saved, so a refused request leaves the stored issue as it was. Finishing a
 * repeating issue leads on to creating and dating its successor through the same functions. Saving
 * writes a whole record, so callers must pass the current one, or newer values are lost.
 */
import { type IssueMove, rankedAfterMove, sameParentAndProject } from '#/apps/issues/order.ts';
import {
  type Issue,
  type IssueFields,
  type IssueWhen,
  isAppointment,
  issueWriteBody,
  type NewIssue,
} from '#/apps/issues/records.ts';
import { isIssueClosed, issueStatusTitle } from '#/apps/issues/statuses.ts';
import { capitalised } from '#/ui/kit/texts.ts';
import { dayIn } from '../days.ts';
import { found, Refusal } from '../family.ts';
import { record } from './activity.ts';
import { dateText, dayAfterRepeat, resolvedWhen } from './dates.ts';
import { issueType, issueTypes, nextIdentifier, statuses, statusIds } from './setup.ts';
import { attachmentFile, ofIssue, type StoredIssue, type Tracker } from './stored.ts';

export const issueOf = (tracker: Tracker, id: number | string): StoredIssue =>
  found(tracker.issues.get(id), 'Issue');

/**
 * Later spreads win: `fields` over the defaults, and `more` over both, which is how a follow-up
 * gets its time zone, repeat and origin.
 */
export function createIssue(
  tracker: Tracker,
  fields: NewIssue,
  more: Partial<StoredIssue> = {},
): StoredIssue {
  // Comes before the identifier is taken, so a refused issue uses up no number of its project.
  checkFields(tracker, fields);
  const now = tracker.now();
  const made: StoredIssue = {
    id: tracker.issues.nextId(),
    identifier: nextIdentifier(tracker, fields.project_id),
    rank: lastRank(tracker, fields),
    staged: false,
    created_at: now,
    updated_at: now,
    closed_at: isIssueClosed(fields, statuses) ? now : null,
    scheduled_on: null,
    scheduled_time: null,
    rough_when: '',
    timezone: tracker.zone,
    reminders: [],
    repeat: null,
    origin_id: null,
    ...fields,
    ...more,
  };
  record(tracker, made, 'created');
  // `resolvedWhen` is spread last, as it drops a time without a day and fills in when each
  // reminder is due.
  return tracker.issues.save(made.id, { ...made, ...resolvedWhen(made) });
}

export function changeIssue(tracker: Tracker, old: StoredIssue, patch: Partial<IssueFields>) {
  const issue = { ...old, ...patch, updated_at: tracker.now() };
  checkFields(tracker, issue, old.id);
  if (issue.project_id !== old.project_id) {
    // Sub-issues must share the project of their parent, and they are not moved along.
    if (hasChildren(tracker, old)) {
      throw new Refusal(409, 'An issue with sub-issues cannot move to another project.');
    }
    issue.identifier = nextIdentifier(tracker, issue.project_id);
  }
  // The old rank has no meaning among new siblings, so the issue goes to their end. The store
  // still has it in its old place, so it does not count itself.
  if (!sameParentAndProject(issue, old)) issue.rank = lastRank(tracker, issue);
  // Going from one closed status to another keeps the first closing time; reopening clears it.
  issue.closed_at = isIssueClosed(issue, statuses) ? (old.closed_at ?? issue.updated_at) : null;
  recordChanges(tracker, old, issue);
  tracker.issues.save(issue.id, issue);
  // Must follow the save, because `nextOf` stores `next_id` on this issue and a later save of
  // `issue` would lose it. For the same reason the result is read again below.
  if (issue.status_id === statusIds.done && old.status_id !== statusIds.done)
    repeat(tracker, issue);
  return issueOf(tracker, issue.id);
}

function checkFields(tracker: Tracker, fields: IssueFields, ownId?: number): void {
  found(tracker.projects.get(fields.project_id), 'Project');
  if (!statuses.some(({ id }) => id === fields.status_id))
    throw new Refusal(404, 'Status not found');
  if (fields.issue_type_id !== null) issueType(tracker, fields.issue_type_id);
  // Walks from the new parent up to the root. Meeting the issue itself on the way would close a
  // loop; a new issue has no `ownId`, so it cannot meet itself. Each issue above must be in the
  // same project, so a sub-issue cannot change project while it keeps its parent.
  for (let id = fields.parent_id; id !== null; ) {
    if (id === ownId) throw new Refusal(409, 'An issue cannot be put under its own sub-issue.');
    const above = found(tracker.issues.get(id), 'Parent');
    if (above.project_id !== fields.project_id) {
      throw new Refusal(409, 'A sub-issue belongs to the project of its parent.');
    }
    id = above.parent_id;
  }
}

/**
 * One more than the highest rank, not the number of siblings: ranks 0, 1 and 4 give 5. Without
 * siblings it is 0.
 */
function lastRank(tracker: Tracker, { parent_id, project_id }: IssueFields): number {
  return tracker.issues
    .list()
    .filter((other) => other.parent_id === parent_id && other.project_id === project_id)
    .reduce((rank, sibling) => Math.max(rank, sibling.rank + 1), 0);
}

const hasChildren = (tracker: Tracker, { id }: Issue) =>
  tracker.issues.list().some((other) => other.parent_id === id);

function recordChanges(tracker: Tracker, old: Issue, issue: Issue): void {
  // Compares the texts a reader sees and stores them in the entry, so it stays readable after a
  // rename. Undefined stands for none, such as an issue without a parent.
  const textsByKind: Record<string, (of: Issue) => string | undefined> = {
    status_changed: (of) => issueStatusTitle(of, statuses),
    priority_changed: (of) => capitalised(of.priority),
    type_changed: (of) => issueTypes(tracker).find(({ id }) => id === of.issue_type_id)?.name,
    parent_changed: (of) => tracker.issues.get(of.parent_id ?? '')?.identifier,
    project_changed: (of) => tracker.projects.get(of.project_id)?.name,
  };
  if (old.name !== issue.name || old.description !== issue.description) {
    record(tracker, issue, 'edited');
  }
  for (const [kind, text] of Object.entries(textsByKind)) {
    const [from, to] = [text(old), text(issue)];
    if (from !== to) record(tracker, issue, kind, { from, to });
  }
}

/** Once per issue, however often it is reopened and finished. */
function repeat(tracker: Tracker, issue: StoredIssue): void {
  if (!issue.repeat) return;
  const next = nextOf(tracker, issue);
  // A date means that the repetition was already made, or that the user has planned it.
  if (next.scheduled_on) return;
  // Counts from the planned day, so finishing late does not shift the rhythm. Without a day, today
  // in the issue's time zone is the start.
  const day = issue.scheduled_on ?? dayIn(tracker.now(), issue.timezone);
  const scheduled_on = dayAfterRepeat(day, issue.repeat);
  setWhen(tracker, next, { ...next, scheduled_on, scheduled_time: issue.scheduled_time });
}

/** The next visit or repetition, which is created without a date if there is none yet. */
export function nextOf(tracker: Tracker, issue: StoredIssue): StoredIssue {
  // A cancelled successor does not count, so a new one takes its place.
  const known = tracker.issues.get(issue.next_id ?? '');
  if (known && known.status_id !== statusIds.cancelled) return known;
  // The copy would otherwise start out with the closed status of its predecessor. Reminders at a
  // fixed moment belong to the old date and are left out; the relative ones are computed again
  // once there is a day.
  const next = createIssue(tracker, issueWriteBody(issue, { status_id: statusIds.toDo }), {
    timezone: issue.timezone,
    repeat: issue.repeat,
    reminders: issue.reminders.filter(({ kind }) => kind !== 'absolute'),
    ...(isAppointment(issue, issueTypes(tracker)) && {
      origin_id: issue.id,
      origin_kind: 'next_visit',
    }),
  });
  tracker.issues.save(issue.id, { ...issue, next_id: next.id });
  return next;
}

export function setWhen(tracker: Tracker, old: StoredIssue, when: IssueWhen): StoredIssue {
  const issue = { ...old, ...resolvedWhen(when), updated_at: tracker.now() };
  const [from, to] = [dateText(old), dateText(issue)];
  if (from !== to) record(tracker, issue, 'schedule_changed', { from, to });
  // The list of keys leaves out `resolved_at`, which changes with the day. Moving an issue from
  // Monday to Tuesday is thus recorded as a new schedule, not as new reminders. It also fixes the
  // order of the keys.
  const rules = ({ reminders, repeat }: IssueWhen) =>
    JSON.stringify([reminders, repeat], ['kind', 'time', 'hours', 'at', 'unit', 'every']);
  if (rules(old) !== rules(issue)) record(tracker, issue, 'reminders_changed');
  return tracker.issues.save(issue.id, issue);
}

export function stageIssue(
  tracker: Tracker,
  issue: StoredIssue,
  staged: boolean,
  evenClosed = false,
) {
  // Nothing to do, so neither an activity entry nor a new `updated_at`.
  if (issue.staged === staged) return;
  if (staged && issue.closed_at && !evenClosed) {
    throw new Refusal(409, `${issue.identifier} is closed. Reopen it to put it on the board.`);
  }
  tracker.issues.save(issue.id, { ...issue, staged, updated_at: tracker.now() });
  record(tracker, issue, staged ? 'staged' : 'unstaged');
}

export function moveIssue(tracker: Tracker, move: IssueMove): void {
  if (move.issue.id === move.target.id || !sameParentAndProject(move.issue, move.target)) {
    throw new Refusal(409, 'An issue can only be moved among its siblings.');
  }
  for (const issue of rankedAfterMove(tracker.issues.list(), move)) {
    // An issue that keeps its rank comes back as the very object in the store, so comparing
    // identity saves only those that changed.
    if (issue !== tracker.issues.get(issue.id)) tracker.issues.save(issue.id, issue);
  }
}

export function deleteIssue(tracker: Tracker, issue: Issue): void {
  if (hasChildren(tracker, issue)) throw new Refusal(409, 'Delete its sub-issues first.');
  // The files go first, since their names are derived from the attachment records removed below.
  for (const { id } of ofIssue(tracker.attachments, issue)) {
    tracker.store.removeFile(attachmentFile(tracker, id));
  }
  for (const records of [
    tracker.activity,
    tracker.comments,
    tracker.attachments,
    tracker.noteLinks,
  ]) {
    for (const { id, issue_id } of records.list()) if (issue_id === issue.id) records.remove(id);
  }
  // Links are stored once but seen from both ends, so either end may be the deleted issue.
  for (const { id, issue_id, target_id } of tracker.links.list()) {
    if (issue_id === issue.id || target_id === issue.id) tracker.links.remove(id);
  }
  tracker.issues.remove(issue.id);
}
