/*
 * Runs the jobs API end to end against a test server, mostly through the functions the client
 * itself uses. Each test connects and signs in first, then checks the sample data by name, so
 * changed samples can break the expected values.
 */
import { expect, test } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { deliver } from '#/api/senders.ts';
import { changeProfile, readCatalogue } from '#/apps/jobs/client.ts';
import { placesEdit } from '#/apps/jobs/lookingFor/placeRows.ts';
import { getJobs } from '#/apps/jobs/reads.ts';
import type { JobRole, JobsOverview, JobsProfile } from '#/apps/jobs/records.ts';
import { connectToTestServer, signIn } from '../testBed.ts';

const send = (method: 'POST' | 'DELETE', path: string, data?: object) =>
  apiRequest({ url: `/api/v1/jobs${path}`, method, data });

test('the catalogue is read page by page, and repeated filters are combined', async () => {
  connectToTestServer();
  await signIn();
  const all = await readCatalogue({});
  // Collecting the ids in a set shows that joining the pages gives 60 different companies.
  expect(new Set(all.companies.map(({ uuid }) => uuid)).size).toBe(60);
  const some = await readCatalogue({ shelf: ['watch'], place: ['Lisbon', 'Vienna'] });
  expect(some.companies.map(({ name }) => name)).toEqual([
    'Fernleaf Health',
    'Inkharbour',
    'Railnest',
  ]);
  // Hamburg isn't among the chosen places, yet it is counted, because a facet ignores its own
  // filter. The shelf filter still applies to the 5.
  expect(some.facets.place).toContainEqual({ value: 'Hamburg', count: 5 });
  await expect(send('DELETE', `/companies/${some.companies[0]?.uuid}`)).rejects.toMatchObject({
    status: 409,
  });
  // The name differs from the built-in “Low pay” in letter case alone, which still counts as
  // taken.
  await expect(
    send('POST', '/flags', { name: 'low PAY', looks_for: 'x', kind: 'issue' }),
  ).rejects.toMatchObject({ status: 409 });
});

test('overdue steps are listed first, and sending keeps a copy of what was sent', async () => {
  connectToTestServer();
  await signIn();
  // The fixed date makes the overdue days predictable. A step due on that very day is listed with
  // 0.
  const { today } = await getJobs<JobsOverview>('/overview', { date: '2026-03-09' });
  expect(today.due.map(({ job, overdue_days }) => [job.company_name, overdue_days])).toEqual([
    ['Pulsgarten', 2],
    ['Quayline', 0],
  ]);
  const path = `/jobs/${today.due[1]?.job.uuid}`;
  await send('POST', `${path}/stage`, { to_stage: 'applied', on: '2026-03-09' });
  const role = await getJobs<JobRole>(path);
  expect(role).toMatchObject({
    standing: 'sent',
    application: { sent: { channel: 'email', cv: { made_by: 'ostrel' } } },
  });
  // Events are appended, so the newest is last.
  expect(role.events.at(-1)).toMatchObject({ kind: 'stage', to_stage: 'applied' });
});

test('a place is changed and removed as the row that shows it, whatever became of the last change', async () => {
  connectToTestServer();
  await signIn();
  const places = async () => (await getJobs<JobsProfile>('/profile')).places;
  const rows = (await places()).map((place, index) => ({ ...place, id: `row ${index}` }));
  const [first, second] = rows as [(typeof rows)[0], (typeof rows)[0]];
  const change = (from: typeof rows, to: typeof rows) =>
    deliver(changeProfile(placesEdit(from, to)), {}, async () => {});
  // Its new name was refused.
  const renamed = rows.with(0, { ...first, name: 'Porto' });
  // The client still shows “Porto” while the server has the old name. The edit changes the note
  // alone, so it must reach the stored place and leave its name as it was.
  await change(renamed, renamed.with(0, { ...first, name: 'Porto', note: 'By the sea' }));
  expect((await places())[0]).toEqual({ name: first.name, note: 'By the sea' });
  // Removing the row shown as “Porto” must remove the first stored place, which moves the second
  // one up.
  await change(renamed, renamed.slice(1));
  expect((await places())[0]).toEqual({ name: second.name, note: second.note });
  expect(await places()).toHaveLength(rows.length - 1);
});
