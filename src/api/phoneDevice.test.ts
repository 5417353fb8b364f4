/*
 * Checks the order of calls when a phone is connected or disconnected, above all what is undone
 * after a failure. The fake connection logs each step before that step may throw, so a failing
 * step is in the log too. Comparing the whole log pins the order as well as the calls.
 */
import { expect, test } from 'vitest';
import { ApiError } from './ApiError.ts';
import { connectPhone, disconnectPhone } from './phoneDevice.ts';

function phone(failing?: string, failure: Error = new Error('Refused')) {
  const calls: string[] = [];
  const step = (name: string) => async () => {
    calls.push(name);
    if (name === failing) throw failure;
  };
  const connection = {
    service: { configure: step('configure'), stop: step('stop') },
    account: { serverUrl: 'https://home.example', account: 'https://home.example:7' },
    register: () => step('register')().then(() => ({ device: { uuid: 'd1' }, key: 'secret' })),
    remove: step('remove'),
    finish: step('finish'),
  };
  return { calls, connection };
}

// A failed registration leaves nothing to undo, so its log ends there.
test.each([
  ['register', 'register'],
  ['configure', 'register configure stop remove'],
  ['finish', 'register configure finish stop remove'],
])('if "%s" fails, neither the device nor the service remains', async (failing, expected) => {
  const { calls, connection } = phone(failing);
  await expect(connectPhone(connection)).rejects.toThrow('Refused');
  expect(calls.join(' ')).toBe(expected);
});

test('a device that is no longer wanted is never passed to the service', async () => {
  const { calls, connection } = phone();
  // The signal is checked after registration, so the new device has to be removed again.
  await expect(connectPhone({ ...connection, signal: AbortSignal.abort() })).rejects.toThrow();
  expect(calls).toEqual(['register', 'stop', 'remove']);
});

test.each([
  [404, 'remove stop'],
  [500, 'remove'],
])('a removal answered %i leads to: %s', async (status, expected) => {
  const { calls, connection } = phone('remove', new ApiError('Refused', status, null));
  // With 500 this rejects, and the log must still be compared.
  await disconnectPhone(connection, 'd1').catch(() => {});
  expect(calls.join(' ')).toBe(expected);
});
