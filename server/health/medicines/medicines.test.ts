/*
 * Runs the medicine screens' own client against a test server and checks schedules, moved times,
 * stock and refusals. The helpers add a medicine, take a dose and read back the history or a day.
 * Edits are made on the same Monday at 10:30, so a changed schedule applies from 9 March while the
 * days before keep the old one. The day's list covers all medicines, so a test that reuses it has
 * to remove its earlier ones.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { getHealth, healthUrl, sendHealth } from '#/apps/health/client.ts';
import { newMedicineBody, newMedicineDraft } from '#/apps/health/medicines/editor/draft.ts';
import type {
  Medicine,
  MedicineDay,
  MedicineDose,
  MedicineWithHistory,
} from '#/apps/health/medicines/records.ts';
import type { HealthTrends } from '#/apps/health/trends/records.ts';
import { connectToTestServer, signIn } from '../../testBed.ts';

// It is 10:30 on Monday, 9 March 2026 in Berlin.
beforeEach(async () => {
  connectToTestServer({ sample: false });
  await signIn();
});
afterEach(() => void vi.unstubAllGlobals());

const berlin = { tz: 'Europe/Berlin' };
const send = <T = Medicine>(method: 'POST' | 'PUT', path: string, body: object) =>
  sendHealth<T>(method, `/medicines${path}`, body, berlin);
const remove = (path: string) =>
  apiRequest({ url: healthUrl(`/medicines${path}`), method: 'DELETE' });
const at = (time: string, amount = 1) => ({ time, amount, until: null, critical_at: null });
/**
 * The draft starts a week before today. Its defaults plan a daily dose at 08:00, on which `take`
 * relies.
 */
const add = (fields: object = {}) =>
  send('POST', '', { ...newMedicineBody(newMedicineDraft('2026-03-02')), name: 'Zinc', ...fields });
const read = ({ uuid }: Medicine) => getHealth<MedicineWithHistory>(`/medicines/${uuid}`, berlin);
const dayOf = (day: string) => getHealth<MedicineDay>(`/medicines/days/${day}`, berlin);
/**
 * Takes today's 08:00 dose unless the fields say otherwise.
 */
async function take({ uuid }: Medicine, fields: object = {}) {
  const body = { medicine_uuid: uuid, day: '2026-03-09', time: '08:00', status: 'taken' };
  return (await send<{ dose: MedicineDose }>('PUT', '/doses', { ...body, ...fields })).dose;
}

/**
 * Gives the days of the month that have doses: '2026-03-09' becomes '09'.
 */
const plannedDays = async (medicine: Medicine) =>
  (await read(medicine)).history
    .filter(({ doses }) => doses.length > 0)
    .map(({ day }) => day.slice(8))
    .join(' ');

// Weekdays count from Monday as 0, so 0 and 4 are the Mondays 2 and 9 March and Friday the 6th. An
// interval counts from the start: 2, 5, 8.
test.each([
  [{ days: { mode: 'weekdays', weekdays: [0, 4] } }, '02 06 09'],
  [{ days: { mode: 'interval', every: 3 } }, '02 05 08'],
  [{ ends_on: '2026-03-04' }, '02 03 04'],
  [{ paused: true }, ''],
])('the schedule %j plans the days %s', async (fields, days) => {
  expect(await plannedDays(await add(fields))).toBe(days);
});

test('a course that is resumed has no missed doses since its end', async () => {
  const course = await add({ ends_on: '2026-03-04' });
  await send('PUT', `/${course.uuid}`, { ...course, ends_on: '2026-03-12' });
  // The 5th to the 8th still follow the old schedule, which ended on the 4th. The 9th follows the
  // new one.
  expect(await plannedDays(course)).toBe('02 03 04 09');
  await send('PUT', `/${course.uuid}`, { ...course, ends_on: '2026-03-03' });
  // The medicine's current end also cuts the days of its earlier schedules, so the 4th goes as
  // well.
  expect(await plannedDays(course)).toBe('02 03');
});

test("a new schedule doesn't change earlier days, and a dose that was taken answers its moved time", async () => {
  const zinc = await add();
  await take(zinc);
  // A second record for the same time replaces the first, so one dose with the amount 2 is left.
  await take(zinc, { amount: 2 });
  await send('PUT', `/${zinc.uuid}`, { ...zinc, times: [at('09:00'), at('20:00')] });
  // 08:00 is an hour from 09:00 and twelve from 20:00, so it answers 09:00, which is no longer
  // listed but shows as the previous dose.
  expect((await dayOf('2026-03-09')).doses).toMatchObject([
    { time: '08:00', status: 'taken', amount: 2 },
    {
      time: '20:00',
      uuid: null,
      previous: { day: '2026-03-09', time: '09:00', status: 'taken' },
    },
  ]);
  // The last but one entry is yesterday, still planned at 08:00.
  expect((await read(zinc)).history.at(-2)?.doses).toMatchObject([
    { time: '08:00', status: 'missed' },
  ]);
  const span = { from: '2026-03-09', to: '2026-03-09', ...berlin };
  const { days } = await getHealth<HealthTrends>('/trends', span);
  // At 10:30 the dose of 20:00 isn't counted yet, and the one of 08:00 stands for 09:00.
  expect(days[0]?.medicines).toEqual([{ medicine_uuid: zinc.uuid, planned: 1, taken: 1 }]);
  await remove(`/${zinc.uuid}`);
  expect((await dayOf('2026-03-09')).doses).toEqual([]);

  // The evening's dose is still to take, also if its time is moved too.
  const iron = await add({ times: [at('08:00'), at('20:00')] });
  await take(iron);
  // Saves new times and gives those still pending. The schedule from before the day's first edit
  // stays the one to compare with, however often the times change.
  const leftOf = async (medicine: Medicine, ...times: string[]) => {
    await send('PUT', `/${medicine.uuid}`, { ...medicine, times: times.map((time) => at(time)) });
    const { doses } = await dayOf('2026-03-09');
    return doses.flatMap(({ status, time }) => (status === 'pending' ? time : []));
  };
  const left = (...times: string[]) => leftOf(iron, ...times);
  // 08:00 is taken and 20:00 is open. If one time is left, the open dose claims it, being nearer.
  // If there are two, 08:00 answers the nearest: 14:30 is 6.5 hours away, 23:00 is 15.
  expect([
    await left('20:00'),
    await left('21:00'),
    await left('08:30', '21:00'),
    await left('14:30', '23:00'),
  ]).toEqual([['20:00'], ['21:00'], ['21:00'], ['23:00']]);
  // Taken at a time to which it was only moved for a while.
  await take(iron, { time: '23:00' });
  // 23:00 stands for the evening's dose, as it is nearer to 20:00 than to 08:00.
  expect([await left('08:00', '20:00'), await left('08:00', '22:00')]).toEqual([[], []]);
  // Skipped, and taken later.
  await remove(`/${iron.uuid}`);
  const late = await add({ times: [at('08:00'), at('20:00')] });
  await take(late, { status: 'skipped' });
  await leftOf(late, '10:00', '20:00');
  // A skipped dose doesn't answer a moved time, so 10:00 is still open and can be taken.
  await take(late, { time: '10:00' });
  expect([await leftOf(late, '08:00', '20:00'), await leftOf(late, '07:30', '20:00')]).toEqual([
    ['20:00'],
    ['20:00'],
  ]);
  await remove(`/${late.uuid}`);
  // One before sleep, after midnight, is the evening's before.
  const last = await add({ times: [at('00:15')] });
  await take(last, { time: '00:15' });
  // From 00:15 to 23:45 is 1,410 minutes, beyond the limit of 1,200, so the new time stays open.
  expect(await leftOf(last, '23:45')).toEqual(['23:45']);
  await take(last, { time: '23:45' });
  expect(await leftOf(last, '00:15')).toEqual([]);
  await remove(`/${last.uuid}`);
  const early = await add({ times: [at('05:00')] });
  await take(early, { time: '05:00' });
  // From 05:00 to 23:00 is 1,080 minutes, within the limit, so it is the same dose.
  expect(await leftOf(early, '23:00')).toEqual([]);
  await remove(`/${early.uuid}`);
  const often = await add({ times: [at('08:00'), at('12:00'), at('18:00')] });
  await take(often);
  // 12:00 is nearer to 10:30 than 08:00 is. As an open time that the new schedule of equal length
  // has dropped, it has no claim, so 08:00 answers 10:30.
  expect(await leftOf(often, '10:30', '14:30', '20:30')).toEqual(['14:30', '20:30']);
  await remove(`/${often.uuid}`);
  // The whole day is moved, and then the dose that was taken.
  const slept = await add({ times: [at('08:00'), at('12:00'), at('18:00')] });
  await leftOf(slept, '11:00', '15:00', '21:00');
  await take(slept, { time: '11:00' });
  // 11:00 is half an hour from 11:30, and the untaken times of the first schedule don't compete
  // for it.
  expect(await leftOf(slept, '11:30', '15:00', '21:00')).toEqual(['15:00', '21:00']);
});

test('the stock follows packs, counts and the doses taken since', async () => {
  const zinc = await add({ times: [at('08:00', 1.5), at('20:00', 0.5)], stock: 10 });
  const change = (kind: string, amount: number | null) =>
    send('POST', `/${zinc.uuid}/stock`, { kind, amount });
  // Two a day use up 10 in five days, 9 to 13 March.
  expect(zinc).toMatchObject({ days_left: 5, runs_out_on: '2026-03-14', low: true });
  await take(zinc, { day: '2026-03-08', taken_at: '2026-03-08T07:00:00Z' });
  const dose = await take(zinc);
  // Yesterday's dose was taken before the first count and doesn't lower it: 10 - 1.5 + 30 = 38.5.
  expect(await change('pack', 30)).toMatchObject({ stock: 38.5, pack_size: 30, low: false });
  await remove(`/doses/${dose.uuid}`);
  // Removing today's dose gives 1.5 back. Yesterday's 1.5 is what remains in the week.
  expect(await read(zinc)).toMatchObject({ stock: 40, weekly_taken: 1.5 });
  await take(zinc);
  expect(await change('correction', 7)).toMatchObject({ stock: 7 });
  expect(await change('correction', null)).toMatchObject({ stock: null, days_left: null });
  // After a null the count starts from the pack alone.
  expect(await change('pack', 20)).toMatchObject({ stock: 20 });
  expect((await read(zinc)).stock_changes.map(({ amount }) => amount)).toEqual([
    20,
    null,
    7,
    30,
    10,
  ]);
});

test("a course with enough until its end isn't low; each dose without a time is a new one", async () => {
  // Three doses are left, on the 9th, 10th and 11th, and the stock covers them.
  expect(await add({ ends_on: '2026-03-11', stock: 3 })).toMatchObject({
    days_left: 3,
    low: false,
  });
  const tablet = await add({ kind: 'as_needed', times: [], stock: 4, low_count: 2 });
  await take(tablet, { time: null });
  await take(tablet, { time: null });
  // Two records leave 4 - 2 = 2, and reaching `low_count` is already low.
  expect(await read(tablet)).toMatchObject({ stock: 2, low: true, weekly_taken: 2 });
});

test('rejections have the codes that the screens know', async () => {
  const zinc = await add();
  const refused = (sent: Promise<unknown>, detail: string) =>
    expect(sent).rejects.toMatchObject({ status: 422, detail });
  await refused(add({ times: [at('08:00'), at('08:00')] }), 'invalid_schedule');
  await refused(add({ ends_on: '2026-03-01' }), 'invalid_schedule');
  await refused(take(zinc, { time: '08:01' }), 'not_scheduled');
  await refused(take(zinc, { time: null, status: 'skipped' }), 'invalid_status');
  // The schema lets a 0 through, so this refusal comes from the route.
  await refused(send('POST', `/${zinc.uuid}/stock`, { kind: 'pack', amount: 0 }), 'invalid_amount');
});
