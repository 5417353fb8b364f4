import { expect, onTestFinished, test, vi } from 'vitest';
import { fetchNow, fetchWhenIdle, startIdleFetches } from './idleFetches.ts';

test('nothing is prefetched while the visible screen waits for its code or its first request', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ahead = vi.fn(async () => {});
  let reading = false;
  fetchWhenIdle(ahead);
  // The screen renders, and sends its first request, 300 ms after its code has arrived.
  fetchNow(() => new Promise((resolve) => setTimeout(resolve, 3000)));
  setTimeout(() => {
    reading = true;
  }, 3300);
  onTestFinished(startIdleFetches(() => reading));

  await vi.advanceTimersByTimeAsync(10_000);
  expect(ahead).not.toHaveBeenCalled();
  reading = false;
  await vi.advanceTimersByTimeAsync(2000);
  expect(ahead).toHaveBeenCalledOnce();
});
