/*
 * Checks the watch's data from upload to display, through the same client functions that the app
 * uses. Each test starts with a new server and a signed-in user, uploads readings and reads days,
 * trends or the summary back. The helpers build times in Berlin's winter offset and days of even
 * readings, so that expected sums can be worked out by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { getHealth, healthUrl, sendHealth } from '#/apps/health/client.ts';
import type { HealthDay } from '#/apps/health/records.ts';
import type { HealthTrends } from '#/apps/health/trends/records.ts';
import { uploadWatchReadings } from '#/apps/health/watch/client.ts';
import { connectToTestServer, signIn } from '../../testBed.ts';
import type { UploadedDay, UploadedReadings } from './bodies.ts';

// It is 10:30 on 9 March 2026 in Berlin.
beforeEach(async () => {
  connectToTestServer({ sample: false });
  await signIn();
});
afterEach(() => void vi.unstubAllGlobals());

/**
 * Fills in empty lists, so a test names only the kind of readings that it is about.
 */
const upload = (readings: Partial<UploadedReadings>) =>
  uploadWatchReadings({ sleep: [], days: [], ...readings }, new AbortController().signal);
const dayOf = (date: string, tz = 'Europe/Berlin') => getHealth<HealthDay>(`/days/${date}`, { tz });
const at = (day: number, time: string) => `2026-03-0${day}T${time}:00+01:00`;
const between = (started_at: string, ended_at: string) => ({ started_at, ended_at });
/**
 * 288 readings of five minutes make 24 hours. Ten steps in each give 120 an hour and 2880 a day.
 */
const evenDay = (day: number, bpm = 60): UploadedDay => ({
  day: `2026-03-0${day}`,
  started_at: at(day, '00:00'),
  heart_rate: Array(288).fill(bpm),
  steps: Array(288).fill(10),
});

test("an interrupted night is one night, a nap isn't, and uploading again replaces it", async () => {
  const deep = { stage: 'deep' as const, ...between(at(8, '01:00'), at(8, '02:00')) };
  const awake = { stage: 'awake' as const, ...between(at(8, '04:00'), at(8, '04:10')) };
  // This sleep overlaps the longer one in the next upload and has to disappear; otherwise the
  // night would have three segments.
  await upload({ sleep: [between(at(8, '00:40'), at(8, '05:00'))] });
  await upload({
    sleep: [
      between(at(7, '22:00'), at(7, '23:50')),
      { ...between(at(8, '00:20'), at(8, '07:00')), stage_spans: [deep, awake] },
      between(at(8, '15:00'), at(8, '15:30')),
    ],
  });
  // From 22:00 to 07:00 are 540 minutes. The gap from 23:50 to 00:20 and the ten minutes awake
  // take away 40, which leaves 500.
  expect((await dayOf('2026-03-08')).totals.sleep).toMatchObject({
    asleep_minutes: 500,
    awake_minutes: 40,
    details: { stages: { deep_minutes: 60 } },
    segments: { length: 2 },
  });
  const span = { from: '2026-03-07', to: '2026-03-08', tz: 'Europe/Berlin' };
  const { days } = await getHealth<HealthTrends>('/trends', span);
  expect(days.map(({ sleep, naps }) => [sleep?.asleep_minutes, naps.length])).toEqual([
    [undefined, 0],
    [500, 1],
  ]);
  // The first part ended before midnight on 7 March, yet it belongs to the night that ended on the
  // 8th.
  expect((await dayOf('2026-03-07')).events).toEqual([]);
  expect(await getHealth('/watch')).toMatchObject({ sleeps: 1 });
});

test('heart rate by hour, with the usual range, and raised for at least ten minutes', async () => {
  const day = evenDay(8);
  // Reading 120 starts at 10:00, so 80 and 95 cover ten minutes. The hour's average is (10 × 60 +
  // 80 + 95) / 12, rounded to 65.
  day.heart_rate?.splice(120, 2, 80, 95);
  // Reading 150 is at 12:30. It is higher, but lasts only five minutes and must not count as
  // raised.
  day.heart_rate?.splice(150, 1, 120);
  await upload({ days: [evenDay(5, 50), evenDay(6, 54), evenDay(7, 70), evenDay(8, 99)] });
  await upload({ days: [day] });
  // Without permission to read the heart rate.
  await upload({ days: [{ ...day, heart_rate: undefined }] });
  // The last upload had no heart rate, so these values must have survived from the one before. The
  // 99s of the first upload must be gone.
  const { measures } = await dayOf('2026-03-08');
  expect(measures?.raised).toEqual([
    { ...between('2026-03-08T09:00:00.000Z', '2026-03-08T09:10:00.000Z'), peak: 95 },
  ]);
  expect(measures?.heart_rate_hours.filter(({ raised }) => raised)).toEqual([
    { hour: 10, min: 60, avg: 65, max: 95, usual_range: { low: 54, high: 54 }, raised: true },
  ]);
  // Only two earlier days have readings here, and no usual range is expected.
  expect((await dayOf('2026-03-07')).measures?.heart_rate_hours[0]?.usual_range).toBeNull();
  // In New York, six hours of it belong to the previous day.
  expect((await dayOf('2026-03-08', 'America/New_York')).measures?.steps).toBe(18 * 120);
});

// The days on which the clocks change. In spring the hour from 02:00 doesn't exist, so there is no
// entry for it; in autumn it comes twice and gets 2 × 12 steps.
test.each([
  ['2025-03-30', '+01:00', 23, undefined],
  ['2025-10-26', '+02:00', 25, 24],
])('%s has its steps in the right hours', async (day, offset, hours, atTwo) => {
  await upload({
    days: [{ day, started_at: `${day}T00:00:00${offset}`, steps: Array(hours * 12).fill(1) }],
  });
  const { measures } = await dayOf(day);
  expect(measures?.steps).toBe(hours * 12);
  expect(measures?.steps_hours.find(({ hour }) => hour === 2)?.steps).toBe(atTwo);
  // The last hour is still 23, which a count of hours since midnight would miss by one on both
  // days.
  expect(measures?.steps_hours.at(-1)).toEqual({ hour: 23, steps: 12 });
});

test('removing the watch data keeps a night entered by hand', async () => {
  // Entered without the watch as its source, which is what keeps it when the watch's data is
  // removed.
  await sendHealth('POST', '/events', {
    type: 'sleep',
    ...between(at(6, '23:00'), at(7, '07:00')),
  });
  await upload({ sleep: [between(at(7, '23:00'), at(8, '07:00'))], days: [evenDay(8)] });
  await apiRequest({ url: healthUrl('/watch'), method: 'DELETE' });
  expect(await dayOf('2026-03-08')).toMatchObject({ measures: null, totals: { sleep: null } });
  expect((await dayOf('2026-03-07')).totals.sleep?.asleep_minutes).toBe(480);
  expect(await getHealth('/watch')).toEqual({
    sleeps: 0,
    days: 0,
    last_day: null,
    watch_synced_at: null,
  });
});

test('hours that are in the uploads of two time zones count once', async () => {
  const run = { external_id: 'run', kind: 'running', started_at: at(7, '21:00'), minutes: 30 };
  // Midnight at +05:00 is 20:00 on 7 March in Berlin, so this day shares four hours with the one
  // before. Counted twice, they would add 480 steps to the 2880.
  const abroad = { ...evenDay(8), started_at: '2026-03-08T00:00:00+05:00' };
  // Both days carry the same run, which must be listed once.
  await upload({ days: [evenDay(7), abroad].map((day) => ({ ...day, exercise_sessions: [run] })) });
  expect((await dayOf('2026-03-07')).measures).toMatchObject({
    steps: 2880,
    exercise_sessions: { length: 1 },
  });
});
