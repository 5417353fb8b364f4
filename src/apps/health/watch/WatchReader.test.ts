/*
 * Checks when `WatchReader` reads, how far back it goes and what it uploads, with a made-up phone,
 * a mocked upload and a fixed clock. `phone` builds a platform whose storage, server and health
 * data the tests can inspect or change. Results are seen in three places: the calls to `read`, the
 * sizes of the uploaded chunks and the reader's snapshot.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { HealthDataKind } from '#/platform/phoneServices.ts';
import type { Platform } from '#/platform/platform.ts';
import { uploadWatchReadings } from './client.ts';
import { getWatchReader } from './WatchReader.ts';

vi.mock('./client.ts', () => ({ uploadWatchReadings: vi.fn() }));
const upload = vi.mocked(uploadWatchReadings);
/**
 * One pair per request: the number of nights, then of days.
 */
const uploaded = () => upload.mock.calls.map(([{ sleep, days }]) => [sleep.length, days.length]);

const now = '2026-03-31T12:00:00.000Z';
/**
 * Has to match the key that the reader builds from the server's origin and the user's id.
 */
const key = 'health:watch:https://home.example:7:last-read';

// The reader takes both the range and the pause between reads from `Date.now()`, so the clock must
// stand still. The reset also drops answers queued by an earlier test.
beforeEach(() => {
  vi.useFakeTimers({ now: new Date(now) });
  upload.mockReset();
});
afterEach(() => void vi.useRealTimers());

/**
 * Readers are kept per platform object, so a new platform gives each test a reader of its own.
 */
function phone({ lastRead = '', nights = 0, allowed = ['sleep'] as HealthDataKind[] } = {}) {
  const stored = new Map([[key, lastRead]]);
  // `local` is the same map as `stored`, which therefore shows what the reader has written or
  // removed.
  const local = Object.assign(stored, { remove: (name: string) => stored.delete(name) });
  // Looks up `origin` at each call, so that a test can switch servers in the middle of a read.
  const server = { origin: 'https://home.example', current: () => server.origin };
  const read = vi.fn(async (_from: Date, _to: Date) => ({
    sleep: Array(nights).fill({}),
    days: Array(nights && 10).fill({}),
  }));
  const platform = {
    server,
    storage: { local },
    healthData: { granted: async () => allowed, read },
  } as unknown as Platform;
  return { platform, reader: getWatchReader(platform, '7'), stored, server, read };
}

// A read starts three days before the last one, but at most 30 days back: 21 March gives the 18th,
// while 19 February would give 16 February and is held at 1 March. A last read that is no date
// counts as none.
test.each([
  ['', '2026-03-01'],
  ['no date', '2026-03-01'],
  ['2026-03-21T12:00:00Z', '2026-03-18'],
  ['2026-02-19T12:00:00Z', '2026-03-01'],
])('after a last read of "%s" the next one goes back to %s', async (lastRead, from) => {
  const { reader, read, stored } = phone({ lastRead });
  await reader.read();
  expect(read).toHaveBeenCalledWith(new Date(`${from}T12:00:00Z`), new Date(now));
  // Even a read that found nothing sends one request.
  expect(uploaded()).toEqual([[0, 0]]);
  expect(stored.get(key)).toBe(now);
});

test('after the uploaded readings were removed, the next read starts from scratch', async () => {
  const { platform, reader, read, stored } = phone({ lastRead: '2026-03-31T11:59:00Z' });
  reader.forgetLastRead();
  expect([stored.has(key), getWatchReader(platform, '7').snapshot().lastRead]).toEqual([
    false,
    null,
  ]);
  // Forced, because forgetting the last read doesn't reset the time of the last attempt, here one
  // minute ago.
  await reader.read(true);
  expect(read).toHaveBeenCalledWith(new Date('2026-03-01T12:00:00Z'), new Date(now));
});

test('callers share one read, which is uploaded in chunks and only counts for this user', async () => {
  const { platform, reader } = phone({ nights: 250 });
  await Promise.all([reader.read(), reader.read(true)]);
  // 250 nights at 100 a request make three requests; the ten days fit into the first.
  expect(uploaded().join(' ')).toBe('100,10 100,0 50,0');
  expect(getWatchReader(platform, '7').snapshot().lastRead).toBe(now);
  expect(getWatchReader(platform, '8').snapshot().lastRead).toBeNull();
});

test('a failed read counts as an attempt: only a forced one follows within 15 minutes', async () => {
  const { reader } = phone();
  upload.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await reader.read();
  // One minute short of the pause, so the next read returns early and leaves the error in place.
  vi.advanceTimersByTime(14 * 60_000);
  await reader.read();
  expect(reader.snapshot()).toMatchObject({
    error: 'Could not read your watch. Try again.',
    pending: false,
    lastRead: null,
  });
  await reader.read(true);
  expect(reader.snapshot()).toMatchObject({ error: null, lastRead: '2026-03-31T12:14:00.000Z' });
});

test('nothing is read if nothing is allowed', async () => {
  const { reader, read } = phone({ allowed: [] });
  await reader.read(true);
  expect(read).not.toHaveBeenCalled();
  expect(reader.snapshot().checked).toBe(true);
});

test.each(['a cancel', 'another server'])('%s ends a read without an error', async (cause) => {
  const { reader, server } = phone({ nights: 250 });
  // The second of three uploads ends the read from within: the third is never sent, and no last
  // read is stored.
  upload.mockResolvedValueOnce({}).mockImplementationOnce(async () => {
    if (cause === 'a cancel') reader.cancel();
    else server.origin = 'https://other.example';
  });
  await reader.read();
  expect(uploaded()).toHaveLength(2);
  expect(reader.snapshot()).toMatchObject({ error: null, pending: false, lastRead: null });
});

test('a read behind a cancelled one waits for it, and can be cancelled while it waits', async () => {
  const { reader, read } = phone();
  // Not awaited: the cancel has to come while the read is still in flight.
  void reader.read();
  reader.cancel();
  const second = reader.read();
  reader.cancel();
  await second;
  expect(read).not.toHaveBeenCalled();
  // The cancelled reads don't hold this one up, though it isn't forced: `cancel` sets the last
  // attempt back to the last completed read.
  await reader.read();
  expect(read).toHaveBeenCalledOnce();
});
