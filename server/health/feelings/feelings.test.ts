/*
 * Exercises the feelings routes through the app's own client functions, connected to a test server
 * without sample data. Each test starts signed in, with a single level named Energy, and builds
 * its records with the helpers below. These default to 8 March, which is yesterday for the server.
 * Expected results are read back through the day, trends, setup and reminder answers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { getHealth, healthUrl, inZone, sendHealth } from '#/apps/health/client.ts';
import { getFeelingsDay, getFeelingsSetup } from '#/apps/health/feelings/client.ts';
import type { FeelingLevel, FeelingReminders } from '#/apps/health/feelings/records.ts';
import type { HealthTrends } from '#/apps/health/trends/records.ts';
import * as dates from '#/ui/dates/dates.ts';
import { connectToTestServer, signIn } from '../../testBed.ts';

const common = { icon: 'icon:heart', colour: 0, order: 0, archived: false };
/**
 * Set again before each test, so `draw` must not be called while the tests are being defined.
 */
let level: FeelingLevel;
const send = <Answer = { uuid: string }>(method: 'POST' | 'PUT', path: string, body: object) =>
  sendHealth<Answer>(method, `/feelings${path}`, body, inZone());
const remove = (path: string) => apiRequest({ url: healthUrl(path), method: 'DELETE' });

// It is 10:30 on 9 March 2026 in Berlin.
beforeEach(async () => {
  // Keeps the days independent of the time zone of the machine that runs the tests.
  vi.spyOn(dates, 'deviceTimeZone').mockReturnValue('Europe/Berlin');
  connectToTestServer({ sample: false });
  await signIn();
  level = await send<FeelingLevel>('POST', '/levels', {
    ...common,
    name: 'Energy',
    low_word: 'Low',
    high_word: 'High',
    rhythm: 'through_day',
    high_is_good: true,
    reminder_time: null,
  });
});
afterEach(() => void vi.unstubAllGlobals());

/**
 * The fixed offset is right for Berlin in winter only, so dates after the change to summer time
 * would be an hour off. 05:30 becomes 04:30 in UTC.
 */
const at = (time: string, date = '2026-03-08') => new Date(`${date}T${time}+01:00`).toISOString();
/**
 * Values rise by 20 per point: two times give a line from 40 to 60.
 */
const draw = (date: string, ...times: string[]) =>
  send('POST', '/stretches', {
    date,
    level_uuid: level.uuid,
    arrived: 'drawn',
    points: times.map((time, index) => ({ at: at(time, date), value: 40 + index * 20 })),
  });
const reminders = () => getHealth<FeelingReminders>('/feelings/reminders');

test("a moment's values are readings that are replaced and removed with it", async () => {
  const feeling = await send('POST', '', { ...common, name: 'Calm', pleasant: true });
  const draft = (value: number) => ({
    feeling_uuid: feeling.uuid,
    at: at('05:30'),
    tag_uuids: [],
    note: null,
    level_values: [{ level_uuid: level.uuid, value }],
  });
  const { uuid } = await send('POST', '/moments', draft(10));
  await send('PUT', `/moments/${uuid}`, draft(70));
  // `toMatchObject` compares the length of lists, so a reading of 10 left over from the first
  // draft would fail here. The window opens at 05:30 because the moment is earlier than 07:00.
  expect(await getFeelingsDay('2026-03-08')).toMatchObject({
    open: true,
    window: { start: at('05:30'), end: at('00:00', '2026-03-09') },
    counts: { pressed: 1 },
    levels: [{ dots: [{ details: { value: 70, moment_uuid: uuid, arrived: 'pressed' } }] }],
  });
  // An unknown tag is refused when the moment is saved.
  await expect(
    send('PUT', `/moments/${uuid}`, { ...draft(1), tag_uuids: ['none'] }),
  ).rejects.toMatchObject({ status: 404 });

  // Deleted as a plain event, yet its reading must go too: otherwise the day would still be `kept`
  // and have a dot.
  await remove(`/events/${uuid}`);
  expect(await getFeelingsDay('2026-03-08')).toMatchObject({
    state: 'unknown',
    window: { start: at('07:00') },
    levels: [{ dots: [], lines: [], joins: [] }],
  });
});

test('only today and yesterday can be drawn, and lines less than three hours apart are joined', async () => {
  // 7 March is two days ago. The next attempt has a valid date, but its points run backwards.
  await expect(draw('2026-03-07', '08:00', '10:00')).rejects.toMatchObject({ status: 422 });
  await expect(draw('2026-03-08', '10:00', '08:00')).rejects.toMatchObject({ status: 422 });
  await draw('2026-03-08', '08:00', '10:00');
  // The first reading lies within the line, the second 2:59 hours after its end, and the third
  // exactly three hours after the second. Just one join is expected.
  for (const time of ['09:00', '12:59', '15:59'])
    await send('POST', '/readings', { level_uuid: level.uuid, value: 5, at: at(time) });
  const { levels } = await getFeelingsDay('2026-03-08');
  expect(levels[0]?.joins).toEqual([
    [
      { at: at('10:00'), value: 60 },
      { at: at('12:59'), value: 5 },
    ],
  ]);
  const { days } = await getHealth<HealthTrends>('/trends', {
    from: '2026-03-07',
    to: '2026-03-08',
  });
  // The line from 40 to 60 averages 50, and the readings of 5 don't count beside it. The refused
  // drawing left nothing on 7 March.
  expect(days.map((day) => day.levels)).toEqual([{}, { [level.uuid]: 50 }]);
});

test("a level's reminder time and its reminder are one value", async () => {
  await send('PUT', `/levels/${level.uuid}`, { ...level, reminder_time: '09:15' });
  expect((await reminders()).reminders[0]).toMatchObject({
    enabled: true,
    time: '09:15',
    paused: false,
  });
  // Switching the reminder off clears the level's own time, even though the request repeats 09:15.
  await send('PUT', '/reminders', {
    levels: [{ level_uuid: level.uuid, enabled: false, time: '09:15' }],
  });
  expect((await getFeelingsSetup()).levels[0]?.reminder_time).toBeNull();
  await remove(`/feelings/levels/${level.uuid}`);
  // The level's reminder disappears with the level, while the two that belong to no level remain.
  expect((await reminders()).reminders.map(({ kind }) => kind)).toEqual([
    'draw_day',
    'day_overall',
  ]);
});

test('yesterday is offered until it has an answer', async () => {
  expect((await reminders()).show_yesterday).toBe(true);
  const answer = (date: string) => send('PUT', `/days/${date}`, { value: 60, note: null });
  await answer('2026-03-08');
  // The answer hides the offer for this day, but the setting behind it stays on.
  expect(await reminders()).toMatchObject({ yesterday_if_open: true, show_yesterday: false });
  // 10 March is tomorrow, and a day in the future can't be rated.
  await expect(answer('2026-03-10')).rejects.toMatchObject({
    status: 422,
  });
});
