/*
 * Tests the health API through the client functions of the app, against a test server without
 * sample data. Each test signs in anew and creates the events it needs through requests. Many of
 * the times lie close to midnight in Berlin, where the UTC date and the local date differ.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { deleteReminderDevice } from '#/api/medicineAlarms.ts';
import { getHealth, healthUrl, sendHealth } from '#/apps/health/client.ts';
import { registerReminderDevice } from '#/apps/health/phone/client.ts';
import type { HealthDay, HealthEvent, HealthSettings } from '#/apps/health/records.ts';
import type { HealthTrends } from '#/apps/health/trends/records.ts';
import { connectToTestServer, signIn } from '../testBed.ts';

// It is 10:30 on 9 March 2026 in Berlin.
beforeEach(async () => {
  connectToTestServer({ sample: false });
  await signIn();
});
afterEach(() => void vi.unstubAllGlobals());

const add = (event: object) => sendHealth<HealthEvent>('POST', '/events', event);
const drink = (started_at: string, amount_ml = 250) =>
  add({ type: 'water', started_at, details: { amount_ml } });
const countCoffees = (date: string, count: number) =>
  sendHealth('PUT', `/days/${date}/coffee`, { count, source: 'app' });
const dayOf = (date: string, tz = 'Europe/Berlin') => getHealth<HealthDay>(`/days/${date}`, { tz });

// The amounts are powers of ten, so each sum shows which drinks it contains.
test('a day lasts from midnight to midnight in the requested time zone, even one of 25 hours', async () => {
  await drink('2025-10-25T23:59:59+02:00', 1);
  await drink('2025-10-26T00:00:00+02:00', 10);
  await drink('2025-10-26T23:59:00+01:00', 100);
  await drink('2025-10-27T00:00:00+01:00', 1000);
  const water = async (tz: string) => {
    const span = { from: '2025-10-25', to: '2025-10-28', tz };
    const { days } = await getHealth<{ days: HealthDay[] }>('/days', span);
    return days.map((day) => day.totals.water_ml);
  };
  // 26 October has 25 hours in Berlin, as the clocks go back. Both its first and its last minute
  // count: 10 + 100 = 110.
  expect(await water('Europe/Berlin')).toEqual([1, 110, 1000, 0]);
  // In New York, the first two drinks are at about 18:00 on the 25th and the others at about 19:00
  // on the 26th.
  expect(await water('America/New_York')).toEqual([11, 1100, 0, 0]);
});

test("an edit is only accepted for the stored revision, and keeps the fields it doesn't contain", async () => {
  const { uuid, revision } = await drink('2026-03-09T07:00:00Z');
  // Sends the first revision each time, so only the first move can succeed.
  const move = (started_at: string) =>
    sendHealth('PATCH', `/events/${uuid}`, { expected_revision: revision, started_at });
  expect(await move('2026-03-08T07:00:00Z')).toMatchObject({
    revision: revision + 1,
    details: { amount_ml: 250 },
  });
  await expect(move('2026-03-07T07:00:00Z')).rejects.toMatchObject({ status: 409 });
  // The refused move left the drink on the day of the first one.
  expect((await dayOf('2026-03-08')).totals.water_ml).toBe(250);

  await apiRequest({ url: healthUrl(`/events/${uuid}`), method: 'DELETE' });
  // For a deleted event, the answer is that it doesn't exist, not that the revision is out of
  // date.
  await expect(move('2026-03-07T07:00:00Z')).rejects.toMatchObject({ status: 404 });
});

// The clock stands at 09:30 UTC, so the drink at 10:00 UTC is half an hour ahead. 30 February has
// the form of a date but doesn't exist.
test.each([
  ['started_at_in_future', () => drink('2026-03-09T10:00:00Z')],
  ['day_in_future', () => countCoffees('2026-03-10', 1)],
  ['invalid_timezone', () => dayOf('2026-03-09', 'Mars/Olympus')],
  ['This is not a day.', () => dayOf('2026-02-30')],
  ['This is not a moment', () => drink('yesterday')],
])('refuses with "%s"', async (detail, request) => {
  await expect(request()).rejects.toMatchObject({ status: 422, detail });
});

test('a coffee count adds coffees, or removes the latest', async () => {
  const times = ['2026-03-08T07:00:00.000Z', '2026-03-08T15:00:00.000Z'];
  // The later coffee is added first, so that the latest by time isn't also the last one added.
  for (const started_at of times.toReversed()) {
    await add({ type: 'coffee', started_at, details: { drink: 'Coffee' } });
  }
  const coffeesAfter = async (count: number) => {
    await countCoffees('2026-03-08', count);
    return (await dayOf('2026-03-08')).coffee_at;
  };
  expect(await coffeesAfter(4)).toHaveLength(4);
  // The two coffees that the count added go first, and the two entered with a time remain.
  expect(await coffeesAfter(2)).toEqual(times);
  expect(await coffeesAfter(1)).toEqual([times[0]]);
});

test('trends include every day, with null where nothing was recorded, and the settings', async () => {
  // This is 00:30 on 8 March in Berlin, so the drink belongs to the 8th, which becomes the first
  // day. The 7th has null for both drinks, while the 8th has a count of 0 coffees.
  await drink('2026-03-07T23:30:00Z');
  const settings = await getHealth<HealthSettings>('/settings');
  const put = (change: Partial<HealthSettings>) =>
    sendHealth('PUT', '/settings', { ...settings, ...change });
  await put({ water_goal_ml: 1750 });
  // A refused change must not touch what is stored: the goal of 1750 is still expected below.
  await expect(put({ water_containers: [] })).rejects.toThrow();

  expect(
    await getHealth<HealthTrends>('/trends', { from: '2026-03-07', to: '2026-03-08' }),
  ).toMatchObject({
    first_day: '2026-03-08',
    days: [
      { date: '2026-03-07', water_ml: null, coffee_count: null },
      { date: '2026-03-08', water_ml: 250, coffee_count: 0 },
    ],
    settings: { water_goal_ml: 1750 },
  });
});

// The first two registrations differ in the second argument: only those with `installation`
// replace each other, although all four belong to the same user.
test('an installation that registers again only replaces its own device', async () => {
  const alarms = await registerReminderDevice('Android phone');
  const first = await registerReminderDevice('Feelings on this phone', 'installation');
  const second = await registerReminderDevice('Feelings on this phone', 'installation');
  await registerReminderDevice('Another phone');

  // The second registration replaced this device, so its uuid is gone.
  await expect(deleteReminderDevice(first.device.uuid)).rejects.toMatchObject({ status: 404 });
  // These deletions are checks as well: they would be rejected if another registration had
  // replaced the device.
  await deleteReminderDevice(second.device.uuid);
  await deleteReminderDevice(alarms.device.uuid);
});
