/*
 * Checks that endMedicineAlarms stops the phone's alarms even if the server is silent or the phone
 * can't tell its state, and that it waits for a set-up still under way. A fake service holds the
 * phone's state and a stubbed fetch plays the server. Both the stubs and the fake clock are undone
 * after each test, as the second test needs real timers.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Platform } from '#/platform/platform.ts';
import { deleteReminderDevice, endMedicineAlarms } from './medicineAlarms.ts';
import { connectPhone } from './phoneDevice.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['the server never answers', async () => ({ configured: true, deviceId: 'd' })],
  ['the phone cannot tell their state', () => Promise.reject(new Error('No answer.'))],
])('the alarms are turned off even if %s', async (_, status) => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const stop = vi.fn(async () => {});
  const ended = endMedicineAlarms({ medicineReminders: { status, stop } } as unknown as Platform);
  // Awaiting the promise first would hang: with a fake clock, the 3000 ms limit passes only when
  // the timers are run.
  await vi.runAllTimersAsync();
  await ended;
  expect(stop).toHaveBeenCalledOnce();
});

test('alarms that are just being set up are turned off too, and their device removed', async () => {
  const removed: string[] = [];
  vi.stubGlobal('fetch', async (address: string) => {
    removed.push(address);
    return new Response(null, { status: 204 });
  });
  let deviceId: string | null = null;
  const service = {
    status: async () => ({ configured: deviceId !== null, deviceId }),
    configure: async (device: { deviceId: string }) => {
      deviceId = device.deviceId;
    },
    stop: async () => {
      deviceId = null;
    },
  };
  const answer = { device: { uuid: 'd' }, key: 'k' };
  const connected = connectPhone({
    service,
    account: { serverUrl: 'https://my.host', account: 'https://my.host:me' },
    register: () => new Promise((resolve) => setTimeout(() => resolve(answer))),
    remove: deleteReminderDevice,
  });
  // The registration answers only after a timer, so deviceId is still null here. A status read at
  // once would say "not configured", and the alarms set up a moment later would stay on.
  await endMedicineAlarms({ medicineReminders: service } as unknown as Platform);
  await connected;
  expect(removed).toEqual(['/api/v1/health/medicines/devices/d']);
  expect(deviceId).toBe(null);
});
