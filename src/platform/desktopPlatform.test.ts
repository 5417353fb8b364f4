/*
 * Tests the desktop platform against a fake bridge that answers each channel from a table. They
 * cover optional features, errors inside answers, link titles and the logging of failures.
 */
import { expect, test, vi } from 'vitest';
import type { DesktopBridge, DesktopDescription } from './desktopBridge.ts';
import { createDesktopPlatform } from './desktopPlatform.ts';

/**
 * A shell that offers every optional feature; tests override single fields to get an older one.
 */
const newShell: DesktopDescription = {
  shellVersion: '1.4.0',
  bridgeVersion: 2,
  discardsUpdates: true,
  appUpdates: true,
  secretsEncrypted: true,
};

/**
 * Creates the platform over a table from channel to answer. A channel that is not in the table
 * resolves to undefined.
 */
function platformOver(answers: Record<string, unknown>) {
  const invoke = vi.fn(async (channel: string) => {
    const answer = answers[channel];
    // An Error in the table makes the call reject, as a failing shell would.
    if (answer instanceof Error) throw answer;
    return answer;
  });
  // Events never fire here; `on` only returns a function that does nothing.
  const bridge = { invoke, on: () => () => {} } as unknown as DesktopBridge;
  return createDesktopPlatform(bridge);
}

test('omits anything that an older shell does not offer', async () => {
  const current = await platformOver({ 'info:get': newShell });
  expect(current.timeRecorder?.kind).toBe('computer');
  expect(current.appUpdates).not.toBe(null);
  expect(current.updates.discard).toBeTypeOf('function');

  const older = await platformOver({
    'info:get': { ...newShell, bridgeVersion: 1, discardsUpdates: false, appUpdates: false },
  });
  // Medicine reminders are null for each desktop shell, not just for older ones.
  expect(older).toMatchObject({ timeRecorder: null, appUpdates: null, medicineReminders: null });
  // The member has to be missing, because its presence tells callers that discarding is possible.
  expect(older.updates.discard).toBe(undefined);
  expect(older.fileSave).toBe(undefined);
});

test('an answer with an error is thrown with its text', async () => {
  const platform = await platformOver({
    'info:get': newShell,
    'server:check': { origin: 'https://my.host', error: 'Not an Ostrel server.' },
    'app-update:install': { error: 'The password was wrong.' },
  });
  // The answer also holds an origin, but the error takes precedence.
  await expect(platform.server.check('my.host')).rejects.toThrow('Not an Ostrel server.');
  await expect(platform.appUpdates?.install()).rejects.toThrow('The password was wrong.');
});

test('the set-up title of a link is its line, or else its title', async () => {
  const { timeRecorder } = await platformOver({
    'info:get': newShell,
    'recorder:check': {
      links: [
        { title: 'Server', line: '' },
        { title: 'Server', line: 'Off' },
      ],
    },
  });
  const titles = (await timeRecorder?.check())?.links.map((link) => link.setupTitle);
  // For the second link, the line "Off" wins over the title "Server".
  expect(titles).toEqual(['Server', 'Off']);
});

test('logs a failure of a call that nobody awaits', async () => {
  // Silences the console and records the call.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const failure = new Error('No tray.');
  const { desktop } = await platformOver({ 'info:get': newShell, 'tray:set-timer': failure });
  desktop?.tray.setTimer(null);
  // The log is written in a later microtask, so the test has to wait for it.
  await vi.waitFor(() =>
    expect(log).toHaveBeenCalledWith('The desktop app could not update the tray.', failure),
  );
  log.mockRestore();
});
