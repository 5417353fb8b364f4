import { expect, onTestFinished, test, vi } from 'vitest';
import { fetchNow, fetchWhenIdle, startIdleFetches } from './idleFetches.ts';

test('nothing is fetched ahead while the screen on view waits for its code or its first read', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ahead = vi.fn(async () => {});
  let reading = false;
  fetchWhenIdle(ahead);
  // The screen is drawn, and begins to read, 300 ms after its code has come.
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
