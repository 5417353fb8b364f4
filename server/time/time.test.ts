/*
 * Checks the rules of `Tracker` and the sums of `reportOf` against a store in memory, without
 * HTTP. Each test starts with its own empty tracker that has a single activity inside an area.
 */
import { expect, test } from 'vitest';
import type { Services } from '../family.ts';
import { Store } from '../store.ts';
import { testClock } from '../testClock.ts';
import { reportOf } from './reports.ts';
import { Tracker } from './tracker.ts';

/**
 * Only the store and the clock are supplied, as the tracker takes nothing else from the services.
 * The clock stands in November, after all the days that the tests ask about.
 */
function emptyTracker() {
  const services = { store: new Store(':memory:'), now: testClock('2026-11-01T12:00:00Z').now };
  const tracker = new Tracker(services as Services, 'me');
  const category_id = tracker.resolve('Work › Mail').id;
  const log = (started_at: string, ended_at: string | null) =>
    tracker.addEntry({ category_id, started_at, ended_at, note: '' });
  return { tracker, category_id, log };
}
const at = (time: string) => `2026-03-09T${time}:00.000Z`;

// In Berlin the clocks go forward on the first day and back on the second.
test.each([
  ['2026-03-29', 23],
  ['2026-10-25', 25],
])('time is split at local midnight: %s has %i hours', (day, hours) => {
  const { tracker, log } = emptyTracker();
  // An entry that is still running covers the whole of either day, so the total equals the day's
  // length.
  log('2026-03-01T00:00:00.000Z', null);
  expect(reportOf(tracker, [day], 'Europe/Berlin').total_seconds).toBe(hours * 3600);
});

test('an entry takes precedence over recorded use, and the first matching rule also sorts past time', () => {
  const { tracker, category_id, log } = emptyTracker();
  const report = () => reportOf(tracker, ['2026-03-09'], 'UTC');
  tracker.spans.save('2026-03-09', {
    spans: [
      { app: 'a', title: 'Inbox', from: Date.parse(at('09:00')), to: Date.parse(at('10:00')) },
    ],
  });
  log(at('09:15'), at('09:45'));
  // Half an hour of the entry and twice a quarter of an hour of use around it make 3600 seconds.
  // No rule exists yet, so the use is unsorted.
  expect(report()).toMatchObject({ total_seconds: 3600, unsorted_seconds: 1800 });
  const files = tracker.addRule({
    app_id: null,
    title_contains: 'inbox',
    action: 'category',
    category_id,
  });
  const ignores = tracker.addRule({
    app_id: 'a',
    title_contains: null,
    action: 'ignore',
    category_id: null,
  });
  // The rule that ignores the app comes second and has no effect. The entry and the use add up in
  // the same category.
  expect(report().categories).toEqual([{ category_id, seconds: 3600 }]);
  tracker.orderRules([ignores.id, files.id]);
  // Now the app is ignored first, and only the entry's 1800 seconds remain.
  expect(report()).toMatchObject({ total_seconds: 1800, apps: [] });
});

test('a path finds its category, even if a name contains the separator', () => {
  const { tracker, category_id } = emptyTracker();
  const odd = tracker.addCategory({ name: 'In › Out', color: 0, parent_id: null });
  expect(tracker.resolve('In › Out').id).toBe(odd.id);
  // Spaces around the separator and the case of letters don't matter.
  expect(tracker.resolve('work›mail').id).toBe(category_id);
});

test('a second timer and a change based on an old copy are rejected; entries may touch', () => {
  const { tracker, log } = emptyTracker();
  const entry = log(at('09:00'), at('10:00'));
  // This timer starts at the very moment the first entry ends, which is no overlap.
  log(at('10:00'), null);
  expect(() => log(at('11:00'), null)).toThrow('409');
  // The change raises the revision to 2, so the same call with revision 1 fails the second time.
  tracker.changeEntry(entry.id, entry, 1);
  expect(() => tracker.changeEntry(entry.id, entry, 1)).toThrow('409');
});
