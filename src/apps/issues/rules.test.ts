/*
 * Checks the pure rules of Issues: trees, pending changes, board lanes, the graph, filters,
 * reminders and texts. Most tests share one small list of issues, built by a helper that fills in
 * defaults, and compare the resulting ids. The order of ids in an expectation therefore matters:
 * some functions sort by tree and rank, others keep the order of the list.
 */
import { expect, test } from 'vitest';
import { activityEntryText } from './activity/activityTexts.ts';
import { contactIn, phoneLink } from './appointments/contact.ts';
import { backlogRows, neighbourOf } from './backlog/rows.ts';
import { chosenLaneType, groupBoardLanes, laneTypeChoices } from './board/lanes.ts';
import { keepUnchanged } from './collections.ts';
import { drawn } from './drawing.ts';
import { layoutIssueGraph, withOpenWork } from './graph/layout.ts';
import { allInTreeOrder, byMonthOfClosing } from './history/groups.ts';
import { backLabel, firstLineOf, withQuote } from './issue/texts.ts';
import { changedParams, filterIssues } from './planning/filters.ts';
import type { Issue, IssueReminder, IssueType } from './records.ts';
import { issueAncestors, issueDescendants, issueTreeOrder, possibleParents } from './tree.ts';
import {
  isReminderComplete,
  partsOfWhen,
  reminderSummary,
  typedCount,
  whenOfParts,
} from './when/reminders.ts';

/**
 * Ids start at 1, so status 3 in the tests below is "Done".
 */
const statuses = ['To do', 'In progress', 'Done', 'Cancelled'].map((title, index) => ({
  id: index + 1,
  title,
}));
/**
 * "EPIC" is in capitals, so finding the epic type depends on ignoring case.
 */
const types = ['Task', 'EPIC'].map((name, index) => ({ id: index + 1, name }) as IssueType);

/**
 * The rank defaults to the id, so siblings are ordered by id unless a test sets another rank.
 */
const issue = (id: number, more: Partial<Issue> = {}) =>
  ({
    id,
    identifier: `AB-${id}`,
    name: 'Paint the hall',
    priority: 'medium',
    project_id: 1,
    status_id: 1,
    issue_type_id: 1,
    parent_id: null,
    rank: id,
    ...more,
  }) as Issue;
const ids = (issues: readonly Issue[]) => issues.map(({ id }) => id);

const epic = issue(1, { issue_type_id: 2 });
/**
 * Rank 9 puts this after its sibling 3, whose rank is 3, so id order and tree order differ.
 */
const step = issue(2, { parent_id: 1, rank: 9 });
const firstStep = issue(3, { parent_id: 1 });
const detail = issue(4, { parent_id: 2 });
const loose = issue(5);
/**
 * Children stand before their parents here, so a function that merely keeps the list's order can't
 * pass for one that sorts by tree.
 */
const all = [loose, detail, step, firstStep, epic];

test('trees follow the ranks, and cope with orphans and cycles', () => {
  // Issue 6 names a parent that isn't in the list and is left out of the result.
  expect(ids(issueTreeOrder([...all, issue(6, { parent_id: 99 })]))).toEqual([1, 3, 2, 4, 5]);
  expect(ids(issueAncestors(detail, all))).toEqual([1, 2]);
  // The issue itself (2), its descendant (4) and the issue of another project (6) can't be its
  // parent. The rest keep the order of the list.
  expect(ids(possibleParents(step, [...all, issue(6, { project_id: 2 })]))).toEqual([5, 3, 1]);
  const [one, other] = [issue(1, { parent_id: 2 }), issue(2, { parent_id: 1 })];
  // The two issues are each other's parent. The walk has to stop on returning to its start, which
  // is not part of the result.
  expect(ids(issueAncestors(one, [one, other]))).toEqual([2]);
  expect(ids(issueDescendants(1, [one, other]))).toEqual([2]);
});

test('changes on their way are drawn into the list, and drawing one twice makes no difference', () => {
  const changes = [
    { issue: firstStep, target: step, position: 'after' as const },
    { issue: loose, patch: { status_id: 3 } },
    { issue_ids: [2, 4], staged: true },
  ];
  const shown = changes.reduce(drawn, all);
  // Moving 3 after 2 places it behind the whole branch of 2, so 4 comes before it.
  expect(ids(issueTreeOrder(shown))).toEqual([1, 2, 4, 3, 5]);
  expect(ids(shown.filter(({ staged }) => staged))).toEqual([4, 2]);
  expect(shown[0]).toEqual({ ...loose, status_id: 3 });
  // Applying the changes to a list that already contains them must leave it equal, or a change
  // would count twice.
  expect(changes.reduce(drawn, shown)).toEqual(shown);
});

test.each([
  {
    scheduled_on: '2026-03-09',
    scheduled_time: '14:30',
    repeat: { unit: 'weeks' as const, every: 2 },
  },
  { scheduled_on: '2026-03-09', scheduled_time: null, repeat: null },
  { scheduled_on: null, scheduled_time: null, repeat: null },
])('a date with its time and zone is one value: %j', (given) => {
  const when = { ...given, rough_when: '', timezone: 'Europe/Berlin', reminders: [] };
  // Splitting and joining again must lose nothing, including the nulls of an issue without a time
  // or date.
  expect(whenOfParts(partsOfWhen(when))).toEqual(when);
});

test('an epic is the head of its lane, and issues without an epic come last', () => {
  const choices = laneTypeChoices([detail], all, types);
  // No parameter picks the epic type, 'none' turns lanes off, '1' picks a type by its id, and the
  // unknown '7' gives no type.
  expect([null, 'none', '1', '7'].map((lanes) => chosenLaneType(lanes, choices)?.id)).toEqual([
    2,
    undefined,
    1,
    undefined,
  ]);
  const lanes = (typeId?: number) =>
    groupBoardLanes(all, all, typeId).map(({ key, items }) => [key, ids(items)]);
  // Epic 1 is the key of its lane and is not repeated among the items. Issue 5 has no epic above
  // it and falls into 'none'.
  expect(lanes(2)).toEqual([
    [1, [3, 2, 4]],
    ['none', [5]],
  ]);
  expect(lanes()).toEqual([['all', [1, 3, 2, 4, 5]]]);
});

test('the backlog shows its items under their ancestors', () => {
  const rows = backlogRows([detail, loose], all, new Set());
  // Only 4 and 5 were asked for. Issues 1 and 2 are added as context, so that 4 appears at its
  // depth of 2.
  expect(rows.map((row) => [row.issue.id, row.depth, row.isContext])).toEqual([
    [1, 0, true],
    [2, 1, true],
    [4, 2, false],
    [5, 0, false],
  ]);
  // The row directly above 5 is 4, but the neighbour is 1, the one on the same level. Below 5
  // there is none.
  expect([neighbourOf(loose, -1, rows), neighbourOf(loose, 1, rows)]).toEqual([epic, undefined]);
  // With 1 collapsed, its rows 2 and 4 disappear, leaving 1 and 5.
  expect(backlogRows([detail, loose], all, new Set([1]))).toHaveLength(2);
});

test('in the graph, a parent is centred on its children', () => {
  const { nodes, width, height } = layoutIssueGraph(all);
  // The nodes are 1, 3, 2, 4 and 5. The children of 1 lie at y 0 and 80, so it gets 40; 2 has a
  // single child and shares its y of 80. Each level moves x by 256.
  expect(nodes.map(({ x, y }) => [x, y])).toEqual([
    [0, 40],
    [256, 0],
    [256, 80],
    [512, 80],
    [0, 160],
  ]);
  expect([width, height]).toEqual([712, 240]);
  const onlyDetailOpen = all.map((one) => (one === detail ? one : { ...one, status_id: 3 }));
  // Only 4 is still open. Its ancestors 2 and 1 stay although they are done, while 3 and 5 are
  // dropped.
  expect(ids(withOpenWork(onlyDetailOpen, statuses))).toEqual([4, 2, 1]);
});

test('the history includes issues whose parent is filtered out', () => {
  // The parent of 4 is not in the list, yet 4 must still be shown.
  expect(ids(allInTreeOrder([detail, loose])[0]?.issues ?? [])).toEqual([5, 4]);
  const days = [null, '2026-02-10T10:00:00Z', '2026-03-10T10:00:00Z', '2026-02-20T10:00:00Z'];
  const groups = byMonthOfClosing(days.map((closed_at, id) => issue(id, { closed_at })));
  // The ids are positions in `days`. March comes before February, the later day comes first within
  // February, and the issue without a closing date is last.
  expect(groups.map(({ issues }) => ids(issues))).toEqual([[2], [3, 1], [0]]);
  expect(groups.at(-1)?.title).toBe('Earlier');
});

test.each([
  ['search=%20ab-4 PAINT ', [4]],
  ['type=2,,9&priority=', [1]],
  ['priority=low,high', []],
  ['status=1&lanes=none', [5, 4, 2, 3, 1]],
])('the address %s filters', (query, found) => {
  // The search ignores case and outer spaces and runs across identifier and name. An empty
  // `priority=` filters nothing, and `lanes` is no filter, so the last case returns the list in
  // its own order.
  expect(ids(filterIssues(all, new URLSearchParams(query)))).toEqual(found);
});

test('a reset keeps parameters that are not filters', () => {
  const query = 'project=1&search=a&type=1&priority=low&status=2&lanes=none&scope=all';
  expect(String(changedParams(query, 'reset'))).toBe('project=1&lanes=none&scope=all');
});

test.each([
  ['status_changed', { to: 'Done' }, 'None → Done'],
  [
    'schedule_changed',
    { from: '2020-03-09 14:30 (Europe/Berlin)', to: 'In spring' },
    'When: Mon 9 Mar 2020 14:30 → In spring',
  ],
  [
    'link_removed',
    { identifier: 'AB-2', relation: 'depends_on', direction: 'incoming' },
    'Unlinked AB-2 · Blocks',
  ],
  ['link_removed', { relation: 'note' }, 'Unlinked note · Note'],
  ['rung_by_phone', {}, 'rung by phone'],
])('activity of the kind %s', (kind, details, text) => {
  // A missing `from` reads as "None", text that isn't a date is shown as it is, and an unknown
  // kind falls back to its name with spaces.
  expect(activityEntryText({ kind, details })).toBe(text);
});

// Only the fields of the current kind count, so '7:05' fails for a Saturday reminder but is
// ignored for one in hours. An empty count is accepted, but a fraction or 87601 is not. An
// absolute reminder needs more than a time.
test.each<[IssueReminder, boolean]>([
  [{ kind: 'saturday_before' }, true],
  [{ kind: 'saturday_before', time: '7:05' }, false],
  [{ kind: 'hours_before', time: '7:05', hours: typedCount('') }, true],
  [{ kind: 'hours_before', hours: typedCount('87601') }, false],
  [{ kind: 'hours_before', hours: typedCount('2.5') }, false],
  [{ kind: 'absolute', time: '10:00' }, false],
])('whether the reminder %j is complete', (reminder, isComplete) => {
  expect(isReminderComplete(reminder)).toBe(isComplete);
});

test('a reminder is shown in the timezone of its issue, and an unknown timezone is ignored', () => {
  const at = '2026-03-09T23:30:00Z';
  // 23:30 UTC is already 08:30 on the next day in Tokyo, so both day and time must be converted.
  expect(reminderSummary({ kind: 'absolute', at }, 'Asia/Tokyo')).toBe('Tue 10 Mar · 08:30');
  expect(reminderSummary({ kind: 'hours_before', resolved_at: at }, 'UTC')).toBe(
    '24 hours before · Mon 9 Mar',
  );
  // Only the month is compared, because the day depends on the timezone used instead.
  expect(reminderSummary({ kind: 'absolute', at }, 'Mars/Base')).toContain('Mar');
});

test('contact lines are extracted from a description', () => {
  const description =
    'Place: Pier 4\nplace: Elsewhere\n phone: 1\nPHONE: +49 (30) 123-45\nCall hours:\n\nRing twice.';
  const { phone = '', ...others } = contactIn(description);
  // The first "Place" wins and its repetition is dropped. The indented "phone" line is not taken
  // as a label and stays in the rest.
  expect(others).toEqual({ place: 'Pier 4', callHours: '', rest: 'phone: 1\n\nRing twice.' });
  expect(phoneLink(phone)).toBe('tel:+493012345');
});

test('a quote goes above what was typed, and replaces only an unchanged quote', () => {
  const first = withQuote('Well', 'One\nTwo');
  expect(first.text).toBe('> One\n> Two\n\nWell');
  expect(withQuote(first.text, 'Three', first.quote).text).toBe('> Three\n\nWell');
  // The old quote had two lines. Only one is left in this text, so it no longer matches and is
  // kept as the user's own.
  expect(withQuote('> One\n\nWell', 'Three', first.quote).text).toBe('> Three\n\n> One\n\nWell');
});

test('the texts of the back link and the hover card', () => {
  expect(['/issues?project=3', '/issues/calendar?project=2'].map(backLabel)).toEqual([
    'Board',
    'Calendar',
  ]);
  // Headings and lines of only spaces are skipped.
  expect(firstLineOf('## Why\n \nMore light.\nAnd air.')).toBe('More light.');
});

test('a refetched list keeps the objects of unchanged issues, wherever they are in the list', () => {
  const before = [issue(1), issue(2)];
  // `toBe` checks identity: if nothing changed, even the array itself is kept.
  expect(keepUnchanged(before, structuredClone(before))).toBe(before);
  const after = [issue(3), issue(1), issue(2, { name: 'Renamed' })];
  const kept = keepUnchanged(before, after);
  expect(kept).toEqual(after);
  // Issue 1 moved from the first to the second place, so objects have to be matched by id and not
  // by position.
  expect(kept[1]).toBe(before[0]);
  expect(keepUnchanged(before, [issue(1)])).toHaveLength(1);
});
