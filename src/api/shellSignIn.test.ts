/*
 * Drives the shell's sign-in storage against a fake platform whose secret store is a plain object
 * that the tests can read and change. Both tests begin with `restoreShellSignIn`, which sets the
 * server base and installs a new token store, so module state left by an earlier test is replaced.
 * Tokens then change in memory at once, while the secret store follows through a queue of
 * promises, so its contents are awaited.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Platform } from '#/platform/platform.ts';
import { setApiBase } from './serverBase.ts';
import { restoreShellSignIn } from './shellSignIn.ts';
import { clearTokens, getAccessToken, storeTokens } from './tokens.ts';

afterEach(() => vi.restoreAllMocks());

const pairOf = (name: string) => ({ access_token: name, refresh_token: `${name} again` });

/** A shell with its chosen server and its secrets. */
function createShell(server: string, secrets: Record<string, string>) {
  // Read on every call, so a test can switch the server or the failure midway.
  const shell = { server, secrets, failure: null as Error | null };
  // With a failure set, `act` is not run: the call rejects and the secrets stay as they were.
  const answer = <T>(act: () => T) =>
    shell.failure ? Promise.reject(shell.failure) : Promise.resolve(act());
  const platform: Partial<Platform> = {
    info: { shell: 'desktop', shellVersion: '1', bridgeVersion: 1 },
    server: {
      selectable: true,
      current: () => shell.server,
      check: async (address) => address,
      select: async () => {},
    },
    secrets: {
      get: (key) => answer(() => shell.secrets[key] ?? null),
      set: (key, value) => answer(() => void Object.assign(shell.secrets, { [key]: value })),
      remove: (key) => answer(() => void delete shell.secrets[key]),
    },
  };
  // The cast hides that the other members are undefined; `clearToken` copes because it calls the
  // reminders and the phone through `?.`.
  return { shell, platform: platform as Platform };
}

test('a shell stores one sign-in, under the server it belongs to', async () => {
  const old = { 'session:https://a': JSON.stringify(pairOf('a')) };
  const { shell, platform } = createShell('https://a', old);
  await restoreShellSignIn(platform);
  expect(getAccessToken()).toBe('a');

  // Another server is chosen, but the old sign-in is renewed first: it must not be stored for the new one.
  shell.server = 'https://b';
  storeTokens(pairOf('a2'));
  await vi.waitFor(() =>
    expect(shell.secrets).toEqual({ 'session:https://a': JSON.stringify(pairOf('a2')) }),
  );
  setApiBase('https://b');
  storeTokens(pairOf('b'));
  // The new entry is written first and the one under the previously saved key removed after it, so
  // both exist for a moment.
  await vi.waitFor(() =>
    expect(shell.secrets).toEqual({ 'session:https://b': JSON.stringify(pairOf('b')) }),
  );
  clearTokens();
  expect(getAccessToken()).toBe(null);
  await vi.waitFor(() => expect(shell.secrets).toEqual({}));
});

test('if the secret store fails, only the stored sign-in is lost', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { shell, platform } = createShell('https://a', {});
  shell.failure = new Error('locked');
  await restoreShellSignIn(platform);
  expect(getAccessToken()).toBe(null);
  expect(log).toHaveBeenLastCalledWith('Could not read the sign-in on this device.', shell.failure);

  storeTokens(pairOf('a'));
  expect(getAccessToken()).toBe('a');
  await vi.waitFor(() =>
    expect(log).toHaveBeenLastCalledWith(
      'Could not save the sign-in on this device.',
      shell.failure,
    ),
  );
  shell.failure = null;
  storeTokens(pairOf('b'));
  // The failed write was caught inside the queue, so this later one still runs.
  await vi.waitFor(() => expect(Object.keys(shell.secrets)).toEqual(['session:https://a']));
});
