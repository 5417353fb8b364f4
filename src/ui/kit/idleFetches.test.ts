import { expect, onTestFinished, test, vi } from 'vitest';
import { fetchNext, fetchNow, fetchWhenIdle, startIdleFetches } from './idleFetches.ts';

test('nothing is fetched ahead while the visible screen waits for its code or its first answers', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ahead = vi.fn(async () => {});
  const next = vi.fn(async () => {});
  let reading = false;
  fetchWhenIdle(ahead);
  // The screen renders, and sends its first request, 300 ms after its code has arrived.
  fetchNow(() => new Promise((resolve) => setTimeout(resolve, 3000)));
  setTimeout(() => {
    reading = true;
  }, 3300);
  onTestFinished(startIdleFetches(() => reading));
  void fetchNext(next, () => reading);

  await vi.advanceTimersByTimeAsync(6000);
  expect(next).not.toHaveBeenCalled();
  // A button is not kept waiting for an answer that never comes.
  await vi.advanceTimersByTimeAsync(4000);
  expect(next).toHaveBeenCalledOnce();
  expect(ahead).not.toHaveBeenCalled();
  reading = false;
  await vi.advanceTimersByTimeAsync(2000);
  expect(ahead).toHaveBeenCalledOnce();
});
