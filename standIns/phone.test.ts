import { beforeAll, expect, test, vi } from 'vitest';
import type { Platform } from '#/platform/platform.ts';
import { memoryStorage } from '#server/testBed.ts';
import type { StandIn } from './standIn.ts';

let platform: Platform;
let shell: StandIn;

beforeAll(async () => {
  vi.stubGlobal('window', globalThis);
  vi.stubGlobal('localStorage', memoryStorage());
  vi.stubGlobal('location', new URL('https://my.host/'));
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  // The shell must be on the window before the page's own code runs.
  await import('./phone.ts');
  if (!window.standIn) throw new Error('No phone shell.');
  shell = window.standIn;
  removeModule('OstrelFlareReminders');
  const { createPlatform } = await import('#/platform/createPlatform.ts');
  platform = await createPlatform();
});

/** As in a shell from before the module existed. */
function removeModule(name: string) {
  const native = window as unknown as { Capacitor: { PluginHeaders: { name: string }[] } };
  const headers = native.Capacitor.PluginHeaders;
  headers.splice(
    headers.findIndex((header) => header.name === name),
    1,
  );
}

test('offers what the phone shell supports', async () => {
  expect(platform.info).toMatchObject({ shell: 'android', shellVersion: '1.4.0' });
  expect(platform).toMatchObject({ desktop: null, flarePhone: null });
  await platform.secrets.set('a', 'b');
  expect(await platform.secrets.get('a')).toBe('b');
  expect(await platform.healthData?.request(['sleep'])).toEqual(['sleep']);
  expect(await platform.healthData?.granted()).toEqual(['sleep']);
});

test('remembers for which user the medicine alarms were set up', async () => {
  const device = { serverUrl: 'https://my.host', deviceId: 'd', deviceKey: 'k' };
  const account = 'https://my.host:me';
  await platform.medicineReminders?.configure({ ...device, account });
  expect(shell.calls.at(-1)).toEqual(['OstrelMedicineReminders.configure', device]);
  expect(await platform.medicineReminders?.status()).toMatchObject({ configured: true, account });
  await platform.medicineReminders?.stop();
  expect(await platform.medicineReminders?.status()).toMatchObject({
    configured: false,
    account: null,
  });
});

test('a path opened before any screen listens is delivered once one does', async () => {
  const first = vi.fn();
  const second = vi.fn();
  await vi.waitFor(() => {
    shell.tell('openPath', { path: '/notes' });
    platform.navigation.onOpenPath(first)();
    expect(first).toHaveBeenCalledWith('/notes');
  });
  platform.navigation.onOpenPath(second);
  expect(second).not.toHaveBeenCalled();
  shell.tell('openPath', { path: '/apps' });
  expect(second).toHaveBeenCalledExactlyOnceWith('/apps');
});
