/*
 * Sends requests through the client's own functions to a test server, so each expectation covers
 * the whole way from client to routes to stored issues and back. Small helpers create, change,
 * schedule and tick issues, and the tests compare what the server answers or what is read again
 * afterwards. Before each test the server is connected without samples, the user signs in and two
 * projects are made. The tests rely on this for fixed ids: projects 1 and 2, and issues counted
 * from 1.
 */
import { beforeEach, expect, test } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { deliver } from '#/api/senders.ts';
import { stage } from '#/apps/issues/changes.ts';
import { changeIssue } from '#/apps/issues/client.ts';
import { getIssues, issuesUrl, readCollection } from '#/apps/issues/collections.ts';
import {
  type DatedIssue,
  type FollowUp,
  type Issue,
  type IssueFields,
  type IssueRelation,
  type IssuesOverview,
  type IssueTasks,
  type IssueWhen,
  issueWriteBody,
  type NewIssue,
  type ShownIssue,
} from '#/apps/issues/records.ts';
import { appointmentWhen } from '#/apps/issues/when/reminders.ts';
import { connectToTestServer, signIn } from '../testBed.ts';

/**
 * Unwraps the `data` of an answer. A 204 has no body, so a deletion gives undefined although the
 * cast promises a T.
 */
async function sendIssues<T>(path: string, method: 'POST' | 'PUT' | 'DELETE', data?: unknown) {
  const answer = await apiRequest<{ data: T } | undefined>({ url: issuesUrl(path), method, data });
  return answer?.data as T;
}
const post = <T>(path: string, body: object) => sendIssues<T>(path, 'POST', body);
/**
 * `more` is spread last, so a test names only the fields it is about; the rest makes a top-level
 * issue in project 1.
 */
const create = (more: Partial<NewIssue> = {}) =>
  post<Issue>('issues/', {
    name: 'Paint',
    description: '',
    priority: 'medium',
    project_id: 1,
    status_id: 1,
    parent_id: null,
    issue_type_id: 1,
    ...more,
  });
/**
 * The body is built from the copy passed in, not from what the server has by now, so an old copy
 * sends its old values along.
 */
const change = (issue: Issue, patch: Partial<IssueFields>) =>
  sendIssues<Issue>(`issues/${issue.id}`, 'PUT', issueWriteBody(issue, patch));
/**
 * The server replaces the whole schedule, so the parts a test does not name have to be sent as
 * well.
 */
const setWhen = (issue: Issue, when: Partial<IssueWhen>) =>
  sendIssues<Issue>(`issues/${issue.id}/when`, 'PUT', { ...appointmentWhen(issue), ...when });
const tick = ({ id }: Pick<Issue, 'id'>, done = true) => post(`issues/${id}/tick`, { done });
const read = ({ identifier }: Issue) => getIssues<ShownIssue>(`issues/by-identifier/${identifier}`);
const look = { icon: null, color: null };

// Both names lead to the same key, so the second project gets HOME2, which the first test depends
// on.
beforeEach(async () => {
  connectToTestServer({ sample: false });
  await signIn();
  for (const name of ['Home', 'Home office']) await post('projects/', { name, ...look });
});

test('identifiers are numbered per project, and change with the project or its key', async () => {
  const [first, second] = [await create(), await create()];
  expect([first.identifier, second.identifier]).toEqual(['HOME-1', 'HOME-2']);
  // A move takes a new number from the other project. The old one is not given out again: the
  // issue created next becomes number 3, not 2, hence HM-1 and HM-3 below.
  expect((await change(second, { project_id: 2 })).identifier).toBe('HOME2-1');
  await create();
  await sendIssues('projects/1', 'PUT', { name: 'Home', key: 'HM', ...look });
  expect((await readCollection('1')).map(({ identifier }) => identifier)).toEqual(['HM-1', 'HM-3']);
});

// The server answers lists in pages, so the client has to join them without a gap, a duplicate or
// a change of order. Ids count from 1, which makes the expected list 1 to 201.
test('a list of any length is returned whole and in order', async () => {
  for (let count = 0; count < 201; count += 1) await create();
  expect((await readCollection('')).map(({ id }) => id)).toEqual(
    Array.from({ length: 201 }, (_, index) => index + 1),
  );
});

test('changes based on an old copy keep each other and changes made elsewhere', async () => {
  const issue = await create();
  await change(issue, { description: 'Written in Chat' });
  const { id, identifier } = issue;
  // Each patch starts from the same first copy, which knows neither the new description nor the
  // patches before it. Only the difference between `from` and `to` may therefore reach the stored
  // issue; sending `to` whole would undo the others.
  for (const patch of [{ status_id: 2 }, { project_id: 2 }, { priority: 'low' as const }]) {
    const [from, to] = [issueWriteBody(issue), issueWriteBody(issue, patch)];
    await deliver(changeIssue({ id, identifier, from, to }), {}, async () => {});
  }
  expect((await readCollection('')).find((one) => one.id === id)).toMatchObject({
    description: 'Written in Chat',
    status_id: 2,
    project_id: 2,
    priority: 'low',
  });
});

test('"Retry" puts only those issues on the board that were not put elsewhere since', async () => {
  const [one, other] = [await create(), await create()];
  // `sets` names what taking `other` off the board would set. Passed as `setSince`, it stands for
  // a later change made while the first one waited, so the retry must leave `other` alone and
  // stage only `one`.
  const { sets } = stage({ issue_ids: [other.id], staged: false });
  const memory = { isBehind: true, setSince: [...(sets ?? [])] };
  await deliver(stage({ issue_ids: [one.id, other.id], staged: true }), memory, async () => {});
  expect([(await read(one)).staged, (await read(other)).staged]).toEqual([true, false]);
});

test('anything that would break the tree or the lists is rejected with a message', async () => {
  const parent = await create();
  // Status 3 is a closed one, which the staging case needs. The child also keeps its parent from
  // being moved or deleted.
  const child = await create({ parent_id: parent.id, status_id: 3 });
  const staging = { issue_ids: [child.id], staged: true };
  // The requests are functions, so each is sent only when its turn comes. As all are refused,
  // parent and child stay as they were for the next case, and the text must occur in the message
  // the user gets.
  for (const [request, detail] of [
    [() => change(parent, { parent_id: child.id }), 'under its own sub-issue'],
    [() => change(parent, { project_id: 2 }), 'cannot move'],
    [() => create({ parent_id: parent.id, project_id: 2 }), 'project of its parent'],
    [() => create({ scheduled_on: '2026-03-10', scheduled_time: '7:05' }), 'HH:MM'],
    [() => setWhen(parent, { reminders: [{ kind: 'absolute' }] }), 'not complete'],
    [
      () => post(`issues/${child.id}/move`, { target_id: parent.id, position: 'after' }),
      'siblings',
    ],
    [() => post('issues/stage', staging), 'is closed'],
    [() => sendIssues(`issues/${parent.id}`, 'DELETE'), 'sub-issues first'],
    [() => sendIssues('projects/1', 'DELETE'), 'still has issues'],
    [() => sendIssues('issue-types/1', 'DELETE'), 'in use'],
    [() => post('projects/', { name: 'Again', key: 'HOME', ...look }), 'has the key'],
  ] as const) {
    await expect(request()).rejects.toMatchObject({ detail: expect.stringContaining(detail) });
  }
  // The same staging passes once `restore_closed` is set, which shows that only the closed state
  // stood in its way.
  await post('issues/stage', { ...staging, restore_closed: true });
  expect((await read(child)).staged).toBe(true);
});

test('reminders use the time zone of their issue, even across a clock change', async () => {
  const { reminders } = await setWhen(await create(), {
    scheduled_on: '2026-03-14',
    scheduled_time: '09:00',
    timezone: 'America/New_York',
    reminders: [{ kind: 'saturday_before' }, { kind: 'hours_before', hours: 2 }],
  });
  // The 14th is itself a Saturday, so "the Saturday before" is the 7th. New York changes its
  // clocks on the 8th: 10:00 on the 7th is still five hours behind UTC, giving 15:00Z, while 09:00
  // on the 14th is four hours behind, giving 13:00Z, and two hours earlier 11:00Z.
  expect(reminders.map(({ resolved_at }) => resolved_at)).toEqual([
    '2026-03-07T15:00:00.000Z',
    '2026-03-14T11:00:00.000Z',
  ]);
});

test('finishing a repeating issue creates the next one, once, and counts once in its week', async () => {
  const issue = await setWhen(await create(), {
    scheduled_on: '2026-01-31',
    repeat: { unit: 'months', every: 1 },
  });
  // Finished, reopened and finished again: the second finish finds the next issue already dated
  // and adds nothing. January 31 plus one month becomes February 28, as that month has no 31st.
  for (const done of [true, false, true]) await tick(issue, done);
  expect(await readCollection('')).toMatchObject([
    { closed_at: expect.any(String) },
    { scheduled_on: '2026-02-28', closed_at: null, repeat: issue.repeat },
  ]);
  const { weekly_done, daily_activity } = await getIssues<IssuesOverview>('overview');
  expect(weekly_done.at(-1)).toEqual({ date: '2026-03-09', count: 1 });
  // Eight entries: created, schedule changed, reminders changed (for the repeat), three status
  // changes, and for the next issue its creation and its date.
  expect(daily_activity.at(-1)).toEqual({ date: '2026-03-09', count: 8 });
});

test('a visit is ready when its things to do are done, and links to later ones', async () => {
  const visit = await create({ name: 'Doctor', issue_type_id: 3, scheduled_on: '2026-03-12' });
  const other = await create();
  await post(`issues/${visit.id}/tasks`, { name: 'Fast', phase: 'before', scheduled_on: null });
  const { before, linked_ids } = await post<IssueTasks>(`issues/${visit.id}/tasks`, {
    target_id: other.id,
  });
  // A task made for the visit names it in `task_for`. A linked issue exists in its own right, so
  // it has null there and its id is listed in `linked_ids`.
  expect([before.map(({ task_for }) => task_for), linked_ids]).toEqual([
    [{ name: 'Doctor' }, null],
    [other.id],
  ]);
  expect(await read(visit)).toMatchObject({ state: 'not_ready', before_done: 0, before_total: 2 });
  for (const task of before) await tick(task);
  expect(await read(visit)).toMatchObject({ state: 'ready', before_done: 2 });

  // The first `next_visit` creates the next visit and an item for it; the second finds that visit
  // and adds only an item. That is why three requests give four follow-ups.
  for (const kind of ['next_visit', 'next_visit', 'doctor'])
    await post(`issues/${visit.id}/followups`, { kind, name: 'Eyes' });
  const followUps = await getIssues<FollowUp[]>(`issues/${visit.id}/followups`);
  expect(followUps.map(({ origin_kind }) => origin_kind)).toEqual([
    'next_visit',
    'next_visit_item',
    'next_visit_item',
    'doctor',
  ]);
  // The next visit keeps the name Doctor and has no date yet, and both items count as things to do
  // before it.
  expect(await getIssues<DatedIssue[]>('issues/to-book')).toMatchObject([
    { name: 'Doctor', before_total: 2 },
    { name: 'Eyes' },
  ]);
});

test('a link is visible from both issues, and removed with either', async () => {
  const [one, other] = [await create(), await create()];
  await post(`issues/${one.id}/links`, { target_id: other.id, relation: 'depends_on' });
  const links = () => getIssues<IssueRelation[]>(`issues/${other.id}/links`);
  expect(await links()).toMatchObject([{ direction: 'incoming', other: { identifier: 'HOME-1' } }]);
  await sendIssues(`issues/${one.id}`, 'DELETE');
  expect(await links()).toEqual([]);
  // Deleting `one` removes its own entries. What remains belongs to `other`: its creation and the
  // entry left by the link.
  expect(await getIssues('activity')).toMatchObject({ total: 2 });
});
