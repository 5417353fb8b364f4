/*
 * Runs the watch routes through the app's own client functions against a test server filled with
 * the sample library. Each test starts with a new server and a new sign-in, so entries begin at
 * revision 1 and tests don't affect one another. The server's clock starts on 2026-03-09, and the
 * dates expected below are counted from that day.
 */
import { randomUUID } from 'node:crypto';
import { beforeEach, expect, test } from 'vitest';
import { readData, requestData } from '#/api/appData.ts';
import {
  type CalendarItem,
  type WatchEntry,
  type WatchEntryList,
  type WatchTitle,
  watchEntryEdits,
} from '#/apps/watch/records.ts';
import { connectToTestServer, signIn } from '../testBed.ts';

const read = <T>(path: string, params?: object) =>
  readData<T>(`/api/v1/watch${path}`, undefined, params);
const write = (method: 'POST' | 'PUT' | 'PATCH', path: string, data: object) =>
  requestData<WatchEntry>({ url: `/api/v1/watch${path}`, method, data });

let server: ReturnType<typeof connectToTestServer>;
beforeEach(async () => {
  server = connectToTestServer();
  await signIn();
});

test('every write raises the revision, and only episodes can be changed without one', async () => {
  const path = '/entries/cold-case-kitchen';
  // The revision is fixed at 1 so that the same edit can be sent again once it is out of date.
  const edit = { ...watchEntryEdits(await read<WatchEntry>(path)), expected_revision: 1 };
  expect(await write('PUT', path, edit)).toMatchObject({ revision: 2, episodes_watched: 9 });
  await expect(write('PUT', path, edit)).rejects.toMatchObject({ status: 409 });
  // The revision is right this time, so the refusal can only come from the rating, which starts at
  // 0.5.
  await expect(
    write('PUT', path, { ...edit, expected_revision: 2, rating: 0 }),
  ).rejects.toMatchObject({ status: 422 });
  // Revision 3 also shows that the two refused writes left no trace. The first mark replaces the
  // typed count of 9 with 1.
  const changes = [{ season: 1, episode: 2, watched: true }];
  expect(await write('PATCH', `${path}/episodes`, { changes })).toMatchObject({
    revision: 3,
    episodes_watched: 1,
    next_episode: { season: 1, episode: 3 },
  });
});

test('a viewing marks its episode, and a count entered by hand is kept', async () => {
  const viewing = { id: randomUUID(), watched_on: '2026-03-01', season: 1, episode: 4, note: '' };
  const record = (change: object) =>
    write('POST', '/entries/portuguese-at-the-market/viewings', {
      expected_revision: 1,
      viewing: { ...viewing, ...change },
    });
  // One day after the server's today. The refusal leaves revision 1 in place, so the next call can
  // use it again.
  await expect(record({ watched_on: '2026-03-10' })).rejects.toMatchObject({ status: 422 });
  expect(await record({})).toMatchObject({
    episodes_watched: 7,
    episodes: [{ episode: 4, watched_on: '2026-03-01' }],
    history: [viewing],
  });
});

test("a refresh weeks later doesn't move the air dates", async () => {
  const path = '/entries/harbour-lights';
  const before = await read<WatchEntry>(path);
  // The clock is moved in seconds, here by 20 days. Dates worked out from the new today alone
  // would all be 20 days later.
  server.pass(20 * 86_400);
  await signIn();
  const { title } = await write('POST', `${path}/refresh`, { expected_revision: 1 });
  expect(title.releases).toEqual(before.title.releases);
  expect(title.fetched_at).toContain('2026-03-29');
});

test('lists combine their filters, and the watchlist is sorted by priority', async () => {
  const films = await read<WatchEntryList>('/entries', {
    status: 'watchlist',
    kind: 'movie',
    page_size: 3,
  });
  // The total counts all six matches, although the page holds three.
  expect([films.total, ...films.items.map(({ priority }) => priority)]).toEqual([6, 80, 60, 40]);
  // Three entries carry this label, and the query leaves one. Both are written in another case
  // than the stored text.
  const found = await read<WatchEntryList>('/entries', { label: 'Lisbon', query: 'TRAM' });
  expect(found.items.map(({ id }) => id)).toEqual(['tales-from-the-tram']);
});

test('a title is imported once, and discovery then links to its entry', async () => {
  const [match] = await read<WatchTitle[]>('/search', {
    query: 'meridian',
    kind: 'movie',
    provider: 'cinemeta',
  });
  const { id } = await write('POST', '/import', { source: match?.source, kind: 'movie' });
  expect((await write('POST', '/import', { source: match?.source, kind: 'movie' })).id).toBe(id);
  // Meridian Zero opens 26 days after 2026-03-09, which is this day.
  const day = { start: '2026-04-04', end: '2026-04-04' };
  expect(await read<CalendarItem[]>('/discover', day)).toMatchObject([{ entry_id: id }]);
  // Signal Hill premieres after 19 days, so its second episode falls on the same day. Discovery
  // leaves it out because it lists no episodes.
  expect(await read<CalendarItem[]>('/calendar', day)).toMatchObject([
    { entry_id: id },
    { entry_id: 'signal-hill', release: { episode: 2 } },
  ]);
});
