/*
 * Checks with fake time how followers of one interval share a clock, from the first subscription
 * to the last stop.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { followClock } from './useNow.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('listeners of one interval share a timer and a time, which is never stale for a new one', () => {
  vi.useFakeTimers({ now: 100_000 });
  vi.stubGlobal('document', new EventTarget());
  const times = [0, 0];
  const follow = (who: number) =>
    followClock(30_000, (time) => {
      times[who] = time;
    });

  const stops = [follow(0)];
  vi.advanceTimersByTime(20_000);
  // The shared time is 20 seconds old here, so joining refreshes it for both; the timer still
  // ticks at 130,000.
  stops.push(follow(1));
  expect([times, vi.getTimerCount()]).toEqual([[120_000, 120_000], 1]);

  vi.advanceTimersByTime(12_000);
  expect(times).toEqual([130_000, 130_000]);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(times).toEqual([132_000, 132_000]);

  for (const stop of stops) stop();
  expect(vi.getTimerCount()).toBe(0);
});
