/*
 * Tests the update logic without a browser or shell: manifest validation, both checks, the store's
 * retry, the wish to install and the rule for automatic restarts. Platform parts are small stubs,
 * `fetch` answers with a chosen manifest, and the clock is fake. In the interface tests, the
 * running build is `/assets/a.js` and the usual manifest offers `/assets/b.js`, so an update is
 * available by default.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { KeyValueStore, Platform } from '#/platform/platform.ts';
import { hasInstallWish, writeInstallWish } from './installWish.ts';
import { fetchShellManifest } from './manifest.ts';
import { shouldAutoApplyUpdate } from './unsavedWork.ts';
import { createUpdateChecker } from './updateChecker.ts';
import type { UpdateState } from './updateState.ts';
import { createUpdateStore } from './updateStore.ts';

const manifest = {
  build: '/assets/b.js',
  builtAt: '2026-03-08T12:00:00+01:00',
  requires: { desktop: 3, android: 0 },
  bundle: { url: '/b', sha256: 'a'.repeat(64), size: 1 },
};
const answerWith = (body: unknown) => vi.stubGlobal('fetch', async () => Response.json(body));

function memoryStore(): KeyValueStore {
  const values = new Map<string, string>();
  return {
    get: (key) => values.get(key) ?? null,
    set: (key, value) => void values.set(key, value),
    remove: (key) => void values.delete(key),
  };
}

beforeEach(() => {
  // With a fixed clock, the one-hour and five-minute limits can be tested to the millisecond.
  vi.useFakeTimers({ now: new Date('2026-03-09T10:00:00Z') });
  // The running build is read from the page's script element, so this stub makes it
  // `/assets/a.js`.
  const mainScript = { getAttribute: () => '/assets/a.js' };
  vi.stubGlobal('document', { querySelector: () => mainScript });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('only accepts a complete manifest', async () => {
  answerWith({ ...manifest, more: true });
  expect(await fetchShellManifest()).toEqual(manifest);
  // Each entry spoils one thing: an empty build, a date without a time, a fractional version, an
  // upper-case hash and a size of zero.
  const broken = [
    { build: '' },
    { builtAt: '2026-03-08' },
    { requires: { desktop: 1.5, android: 0 } },
    { bundle: { ...manifest.bundle, sha256: 'A'.repeat(64) } },
    { bundle: { ...manifest.bundle, size: 0 } },
  ];
  for (const part of broken) {
    answerWith({ ...manifest, ...part });
    expect(await fetchShellManifest(), JSON.stringify(part)).toBe(null);
  }
});

/**
 * Returns the stubs together with the checker, so a test can count calls and read the collected
 * state changes.
 */
function checkerIn(info: Partial<Platform['info']>) {
  const state: Partial<UpdateState> = {};
  const platform = {
    info: { shell: 'desktop', bridgeVersion: 3, ...info },
    storage: { local: memoryStore() },
    server: { selectable: true, current: () => 'https://my.host' },
    updates: { download: vi.fn(async () => {}), discard: vi.fn(async () => {}) },
    appUpdates: { prepare: vi.fn(async () => '1.5.0') },
  };
  const checker = createUpdateChecker(platform as unknown as Platform, (change) =>
    Object.assign(state, change),
  );
  return { checker, state, ...platform };
}

test('downloads a newer interface once, and discards it if the server reverts to the old one', async () => {
  const { checker, state, updates } = checkerIn({});
  answerWith(manifest);
  // The first check fails here, which must not mark the build as downloaded. The two simultaneous
  // checks then share one run that downloads it, and the last check finds it already there: two
  // downloads in total.
  updates.download.mockRejectedValueOnce(new Error('The disk is full.'));
  await expect(checker.checkInterface()).rejects.toThrow('The disk is full.');
  await Promise.all([checker.checkInterface(), checker.checkInterface()]);
  await checker.checkInterface();
  expect(updates.download).toHaveBeenCalledTimes(2);
  // The date is still null because this manifest describes another build than the running one.
  // Once the server offers `/assets/a.js` below, its `builtAt` applies to the running interface.
  expect(state).toEqual({ build: 'ready', current: false, interfaceDate: null });

  answerWith({ ...manifest, build: '/assets/a.js' });
  await checker.checkInterface();
  expect(updates.discard).toHaveBeenCalledOnce();
  expect(state).toEqual({ build: 'none', current: true, interfaceDate: manifest.builtAt });
});

test('does not download an interface that this shell cannot run', async () => {
  // The manifest requires version 3 for the desktop, so a shell with version 2 can't run it.
  const { checker, state, updates } = checkerIn({ bridgeVersion: 2 });
  answerWith(manifest);
  await checker.checkInterface();
  expect(state.build).toBe('needs-newer-app');
  expect(updates.download).not.toHaveBeenCalled();
});

test('retrying downloads again, and does not restart once the dialog is closed', async () => {
  const { updates, ...shell } = checkerIn({});
  const apply = vi.fn(async () => {
    throw new Error('The disk is full.');
  });
  // Without `appUpdates` no release is ever found, so `press` takes the direct way to `apply`
  // instead of opening the dialog first.
  const platform = { ...shell, appUpdates: null, updates: { ...updates, apply } };
  const store = createUpdateStore(platform as unknown as Platform, () => false);
  vi.stubGlobal('window', { location: new URL('https://my.host/notes') });
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => draw());
  answerWith(manifest);
  await store.check();

  // Applying fails, and the store then reopens the dialog with the error, which is what makes the
  // next action download again. The timers run alongside because the clock is fake.
  await Promise.all([store.press(), vi.runAllTimersAsync()]);
  expect(store.getSnapshot()).toMatchObject({ open: true, error: 'The disk is full.' });
  // Not awaited, so that `close` runs while the new download is still pending. The action then
  // finds the dialog closed and returns, hence two downloads but only one call of `apply`.
  const retry = store.action();
  store.close();
  await retry;
  expect(updates.download).toHaveBeenCalledTimes(2);
  expect(apply).toHaveBeenCalledOnce();
});

test('asks the installer once an hour, or immediately on request', async () => {
  const { checker, state, appUpdates } = checkerIn({});
  await checker.checkRelease();
  // One millisecond less than the pause, so the next check must not ask.
  vi.advanceTimersByTime(3_599_999);
  await checker.checkRelease();
  expect(appUpdates.prepare).toHaveBeenCalledTimes(1);
  await checker.checkRelease(true);
  expect(appUpdates.prepare).toHaveBeenCalledTimes(2);
  // The forced check restarted the pause. Exactly one hour later it is over, as only a shorter
  // time is refused.
  vi.advanceTimersByTime(3_600_000);
  await checker.checkRelease();
  expect(appUpdates.prepare).toHaveBeenCalledTimes(3);
  expect(state.release).toBe('1.5.0');
});

test('the wish to install is valid for five minutes and one release', () => {
  const store = memoryStore();
  // Writes a fresh wish each time and then moves the clock, so the cases don't depend on each
  // other's age.
  const wishAfter = (milliseconds: number, release = '1.5.0') => {
    writeInstallWish(store, '1.5.0');
    vi.setSystemTime(Date.now() + milliseconds);
    return hasInstallWish(store, release);
  };
  expect(wishAfter(299_999)).toBe(true);
  expect(wishAfter(300_000)).toBe(false);
  expect(hasInstallWish(store, '1.5.0')).toBe(false);
  // A wish dated in the future, as after the clock was set back, doesn't count.
  expect(wishAfter(-1)).toBe(false);
  expect(wishAfter(0, '1.6.0')).toBe(false);
  // An unreadable entry counts as no wish instead of throwing.
  store.set('ostrel-install-wish', 'no json');
  expect(hasInstallWish(store, '1.5.0')).toBe(false);
});

test('restarts automatically only on a phone that was hidden for long, if nothing is lost', () => {
  // Meets every condition, with the hidden time exactly at the limit. Each case below changes one
  // value, so each condition is shown to be enough to refuse.
  const away = {
    shell: 'android',
    hiddenMs: 1_800_000,
    ready: true,
    dialogOpen: false,
    hasText: false,
    losesWork: false,
  } as const;
  expect(shouldAutoApplyUpdate(away)).toBe(true);
  const refused = [
    { shell: 'desktop' },
    { hiddenMs: 1_799_999 },
    { ready: false },
    { dialogOpen: true },
    { hasText: true },
    { losesWork: true },
  ] as const;
  for (const reason of refused) expect(shouldAutoApplyUpdate({ ...away, ...reason })).toBe(false);
});
