/*
 * Tests the symptom routes from the outside: requests go through the client's own functions to a
 * test server with a set clock. Before each test a new server is connected, a user signs in and
 * the symptom Rash is created, which the helpers below put into their paths. Most tests build
 * episodes and treatments with flare and treat, then compare what the server reports. Expected
 * days follow Berlin time, while the instants sent are in UTC, one hour behind.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { getHealth, healthUrl, sendHealth } from '#/apps/health/client.ts';
import type { Episode, EpisodePlace, HealthDay, Symptom } from '#/apps/health/records.ts';
import type {
  NewRemedyUse,
  Remedy,
  RemedyOutcome,
  RemedyUse,
  TreatmentPlanItem,
  TreatmentSchedule,
} from '#/apps/health/remedies/records.ts';
import { openEpisodeOf } from '#/apps/health/saveErrorText.ts';
import { fetchEpisodePhoto } from '#/apps/health/symptoms/drawing/client.ts';
import type { EpisodeMedia, Stroke } from '#/apps/health/symptoms/drawing/records.ts';
import type { SymptomHistory } from '#/apps/health/symptoms/history/records.ts';
import {
  defaultFlareReminders,
  defaultSymptomSettings,
  detailsAt,
  type SymptomFields,
  writableFields,
} from '#/apps/health/symptoms/records.ts';
import type { ComingTreatment } from '#/platform/phoneServices.ts';
import { drawPng } from '../../drawnFiles.ts';
import { connectToTestServer, signIn } from '../../testBed.ts';

// It is 10:30 on Monday, 9 March 2026 in Berlin.
let server: ReturnType<typeof connectToTestServer>;
/**
 * Stays as first created: change() lays its fields over this copy and does not update it.
 */
let rash: Symptom;
// The order matters, since the symptom is created through the API for the signed-in user. Several
// episodes at once and reminders are switched on because tests below depend on both.
beforeEach(async () => {
  server = connectToTestServer({ sample: false });
  await signIn();
  rash = await addSymptom({
    ...defaultSymptomSettings,
    name: 'Rash',
    order: 0,
    archived: false,
    map: 'body',
    several_at_once: true,
    flare_reminders: { ...defaultFlareReminders(), enabled: true },
  });
});
afterEach(() => void vi.unstubAllGlobals());

const at = (key: string) => ({ key, name: key });
const addSymptom = (symptom: SymptomFields) =>
  sendHealth<Symptom>('POST', '/symptoms', writableFields(symptom));
/**
 * Without a place the details are undefined and drop out of the JSON, which is what the
 * 'place_required' case sends.
 */
const start = (place?: EpisodePlace, started_at?: string) =>
  sendHealth<Episode>('POST', '/events', {
    type: 'episode',
    symptom_uuid: rash.uuid,
    started_at,
    details: place && detailsAt(place),
  });
const change = (to: Partial<Symptom>) =>
  sendHealth('PUT', `/symptoms/${rash.uuid}`, writableFields({ ...rash, ...to }));
const use = (use: NewRemedyUse) => sendHealth('POST', `/symptoms/${rash.uuid}/uses`, use);
/**
 * Sends the revision of the use that was passed in, so rating the same object twice sends a stale
 * one.
 */
const rate = ({ uuid, revision }: RemedyUse, helped: RemedyOutcome) =>
  sendHealth('PATCH', `/symptoms/${rash.uuid}/uses/${uuid}`, {
    expected_revision: revision,
    helped,
  });
const remove = (path: string) => apiRequest({ url: healthUrl(path), method: 'DELETE' });
function upload(episode: string, photo: File) {
  const form = new FormData();
  form.set('file', photo);
  return sendHealth('POST', `/events/${episode}/photos`, form);
}
const read = <T>(path: string, params = {}) =>
  getHealth<T>(`/symptoms/${rash.uuid}${path}`, params);
const edit = ({ uuid, revision }: Episode, change: object) =>
  sendHealth<Episode>('PATCH', `/events/${uuid}`, { expected_revision: revision, ...change });

/**
 * An episode is started open and then ended by an edit. As a place can have one open episode, an
 * ended flare has to be made before an open one at the same place. The result carries the revision
 * after the last edit.
 */
async function flare(key: string, started_at: string, ended_at?: string) {
  const episode = await start(at(key), started_at);
  return ended_at ? edit(episode, { ended_at }) : episode;
}

/**
 * Adds a remedy and gives it a schedule, by default daily at 09:00 for all places and without a
 * limit. The returned id is the remedy's, as mark() needs it.
 */
async function treat(action: string, schedule: Partial<TreatmentSchedule>) {
  const remedies = `/symptoms/${rash.uuid}/remedies`;
  const { uuid } = await sendHealth<Remedy>('POST', remedies, { action });
  await sendHealth('PUT', `${remedies}/${uuid}/schedule`, {
    schedule: {
      mode: 'every',
      every: 1,
      weekdays: [],
      times: ['09:00'],
      places: null,
      stop_after_days: null,
      reminder_level: null,
      ...schedule,
    },
  });
  return uuid;
}

const mark = (remedy: string, day: string, time: string, status: string | null = 'done') =>
  sendHealth('PUT', `/symptoms/${rash.uuid}/remedies/${remedy}/marks/${day}/${time}`, { status });

test('a place has one open episode, which is returned for a second start and a reopening', async () => {
  const ended = await flare('neck', '2026-03-01T08:00:00Z', '2026-03-02T08:00:00Z');
  const open = await start(at('neck'));
  await start(at('face'));
  const told = { uuid: open.uuid, placeName: 'neck' };
  // The catch turns the refusal into the open episode's id and place. If the start went through,
  // the result would be a new episode and the comparison would fail.
  expect(await start(at('neck')).catch(openEpisodeOf)).toEqual(told);
  expect(await edit(ended, { ended_at: null }).catch(openEpisodeOf)).toEqual(told);

  // The two open episodes began on 9 March but are listed for 2 March too, as open episodes do not
  // depend on the day. The ended one being equal to its earlier copy shows that the refused
  // reopening left it alone.
  const { symptoms } = await getHealth<HealthDay>('/days/2026-03-02');
  expect(symptoms[0]?.open_episodes).toHaveLength(2);
  expect(symptoms[0]?.episodes).toEqual([ended]);
  await expect(change({ several_at_once: false })).rejects.toMatchObject({
    detail: 'several_open_episodes',
  });
});

// Each row has the expected detail and a request that must fail with it. In the
// 'treatment_not_due' row no episode has been started, so the cream has nothing to treat.
test.each<[string, () => Promise<unknown>]>([
  ['duplicate_symptom_name', () => addSymptom({ ...rash, name: 'RASH' })],
  ['place_group_not_found', () => change({ place_group_uuid: 'x' })],
  ['place_required', () => start()],
  ['unknown_place', () => start(at('garden'))],
  ['unknown_place', () => treat('Cream', { places: ['garden'] })],
  ['treatment_not_due', async () => mark(await treat('Cream', {}), '2026-03-09', '09:00')],
  [
    'symptom_archived',
    async () => {
      await change({ archived: true });
      await start(at('neck'));
    },
  ],
  [
    'used_at_after_episode',
    async () => {
      // The use is sent without a time, and the episode ended a week before the test's present.
      const { uuid } = await flare('neck', '2026-03-01T08:00:00Z', '2026-03-02T08:00:00Z');
      await use({ action: 'Ice', episode_uuid: uuid });
    },
  ],
  [
    'invalid_photo',
    async () => {
      // The name and the type both say PNG but the content is SVG, so a check of either label
      // would let it through.
      const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
      const { uuid } = await start(at('neck'));
      await upload(uuid, new File([svg], 'a.png', { type: 'image/png' }));
    },
  ],
])('refuses with %s', async (detail, request) => {
  await expect(request()).rejects.toMatchObject({ status: 422, detail });
});

test('uses are summed to outcomes, become doses of a kept medicine and outlive their episode', async () => {
  // Begins 30 seconds after the time of the uses below, which must be accepted all the same.
  const episode = await flare('neck', '2026-03-09T07:00:30Z');
  // Two spellings that must end up as one remedy with two uses.
  for (const action of ['Balm', 'balm']) {
    const used_at = '2026-03-09T07:00:00Z';
    await use({ action, episode_uuid: episode.uuid, used_at });
  }
  const [first] = (await read<RemedyUse[]>('/uses')) as [RemedyUse];
  await rate(first, 'partly');
  // The first rating raised the stored revision, but `first` still holds the old one. The outcomes
  // below stay at one 'partly' and no 'yes'.
  await expect(rate(first, 'yes')).rejects.toMatchObject({ status: 409 });
  const kept = { name: 'Mint balm', strength: null, form: 'other', amount: 0.5 };
  await sendHealth('POST', `/symptoms/${rash.uuid}/remedies/${first.remedy_uuid}/medicine`, kept);
  await remove(`/events/${episode.uuid}`);

  expect(await read<Remedy[]>('/remedies')).toMatchObject([
    { name: 'Mint balm', use_count: 2, outcomes: { partly: 1, yes: 0 }, latest_outcome: 'partly' },
  ]);
  // Both uses were recorded before the medicine was kept, yet each has a dose, and deleting the
  // episode only clears their link to it.
  const left = { episode_uuid: null, dose_uuid: expect.any(String) };
  expect(await read('/uses')).toMatchObject([left, left]);
});

test('the plan follows places, rhythm and limit; nothing done or muted has a reminder', async () => {
  // On 9 March the palm is on day 2 and the neck on day 9, so a limit of three days leaves the
  // cream with the palm.
  await flare('palm-left', '2026-03-08T08:00:00Z');
  await flare('neck', '2026-03-01T08:00:00Z');
  const cream = await treat('Cream', { times: ['23:00', '09:00', '12:00'], stop_after_days: 3 });
  // The palm lies within 'hand-left', so the gloves apply to it. Every second day from 8 March
  // gives 10 March, hence not due on the 9th.
  await treat('Gloves', { every: 2, times: ['12:00'], places: ['hand-left'] });
  await treat('Bath', { mode: 'weekdays', weekdays: [0], places: ['foot-left'] });
  await mark(cream, '2026-03-09', '12:00');

  const plan = () => read<TreatmentPlanItem[]>('/plan/days/2026-03-09');
  // The array must match in length as well, which proves that Bath is absent: no flare is on the
  // foot. The cream's times were given out of order and come back sorted.
  expect(await plan()).toMatchObject([
    { time: '09:00', due: true, status: null, flare_day: 2, places: [{ name: 'palm-left' }] },
    { time: '12:00', status: 'done', last_done: '2026-03-09' },
    { time: '23:00', status: null },
    { remedy: { name: 'Gloves' }, due: false, next_due: '2026-03-10' },
  ]);
  // These are 09:00 and 12:00 in Berlin on the next day. On the 9th, 09:00 has passed, 12:00 is
  // done, and 23:00 is the muted time.
  expect((await read<ComingTreatment[]>('/flare-reminders')).slice(0, 2)).toMatchObject([
    { at: '2026-03-10T08:00:00.000Z', items: [{ name: 'Cream' }] },
    { at: '2026-03-10T11:00:00.000Z', items: [{ name: 'Cream' }, { name: 'Gloves' }] },
  ]);
  // In zones where it is still Sunday, a treatment that was just added is due on that day.
  const sunday = read('/plan/days/2026-03-08', { tz: 'Pacific/Pago_Pago' });
  // In Pago Pago, eleven hours behind UTC, it is 22:30 on Sunday, so 23:00 is still ahead.
  expect(await sunday).toContainEqual(expect.objectContaining({ time: '23:00', due: true }));
  const { treatments } = await read<SymptomHistory>('/history', { to: '2026-03-09' });
  expect(treatments[0]).toMatchObject({ name: 'Cream', due: 2, done: 1 });

  // Marking a treatment as done also recorded a use. Deleting that use must take the mark back,
  // seen in the 12:00 entry at index 1.
  const [done] = await read<RemedyUse[]>('/uses');
  await remove(`/symptoms/${rash.uuid}/uses/${done?.uuid}`);
  expect((await plan())[1]).toMatchObject({ status: null, last_done: null });
});

test('the history counts episodes that overlap its range, and each day once', async () => {
  // Ends exactly at midnight in Berlin, so 3 March is not one of its days. In the range it has 1
  // and 2 March.
  await flare('neck', '2026-02-26T11:00:00Z', '2026-03-02T23:00:00Z');
  await flare('face', '2026-03-02T08:00:00Z', '2026-03-03T08:00:00Z');
  await edit(await flare('face', '2026-03-08T08:00:00Z'), { intensity_update: { intensity: 6 } });
  const span = { from: '2026-03-01', to: '2026-03-09' };
  // The ended episodes last 6480 and 1440 minutes, and their median is 3960; the open one has no
  // length yet. Flares cover 1, 2, 3, 8 and 9 March, with the 2nd counted once for both places,
  // which leaves 4 of 9 days clear.
  expect(await read('/history', span)).toMatchObject({
    places: [
      { key: 'face', count: 2, flare_days: 4 },
      { key: 'neck', count: 1, flare_days: 2 },
    ],
    figures: { count: 3, usual_minutes: 3960, longest_minutes: 6480, clear_days: 4, worst: 6 },
    short_episodes: false,
  });
  // Without a start, the range begins with the first episode at the neck. The intensity of 6
  // belongs to the face, so there is no worst value here.
  expect(await read('/history', { to: span.to, place: 'neck' })).toMatchObject({
    from: '2026-02-26',
    figures: { count: 1, worst: null },
  });
  // A place that is asked for is listed even with no episode in the range.
  expect(await read('/history', { from: span.to, to: span.to, place: 'neck' })).toMatchObject({
    places: [{ name: 'neck', count: 0 }],
  });
});

test('an episode has one drawing per day, and its photos with a preview', async () => {
  const { uuid } = await start(at('neck'));
  const dot = (x: number): Stroke[] => [{ tool: 'pencil', width: 0.04, points: [{ x, y: 0 }] }];
  const draw = (x: number) => sendHealth('PUT', `/events/${uuid}/drawing`, { strokes: dot(x) });
  await draw(0);
  await draw(0.5);
  // Moves the clock on by a day in seconds. The second drawing replaced the first, while the third
  // is kept beside it.
  server.pass(86_400);
  await draw(1);
  const png = new Uint8Array(drawPng(400, 400, (x) => [x * 255, 0, 0]));
  // No type is given here, unlike in the refused upload above.
  await upload(uuid, new File([png], 'neck.png'));

  const { drawings, photos } = await getHealth<EpisodeMedia>(`/events/${uuid}/media`);
  expect(drawings.map((drawing) => drawing.strokes)).toEqual([dot(0.5), dot(1)]);
  const photo = photos[0]?.uuid ?? '';
  // The last argument chooses between the WebP preview and the photo as uploaded, which must keep
  // its exact size in bytes.
  expect((await fetchEpisodePhoto(uuid, photo, true)).type).toBe('image/webp');
  expect((await fetchEpisodePhoto(uuid, photo, false)).size).toBe(png.length);
});
