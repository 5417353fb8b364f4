import { afterEach, expect, test, vi } from 'vitest';
import type { Platform } from '#/platform/platform.ts';
import { endMedicineAlarms } from './medicineAlarms.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['the server never answers', async () => ({ configured: true, deviceId: 'd' })],
  ['the phone cannot tell their state', () => Promise.reject(new Error('No answer.'))],
])('the alarms end also when %s', async (_, status) => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const stop = vi.fn(async () => {});
  const ended = endMedicineAlarms({ medicineReminders: { status, stop } } as unknown as Platform);
  await vi.runAllTimersAsync();
  await ended;
  expect(stop).toHaveBeenCalledOnce();
});
