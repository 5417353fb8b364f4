import { afterEach, expect, test, vi } from 'vitest';
import { isInAppPath, isOutsideLink } from './addresses.ts';
import { safeStorage } from './safeStorage.ts';
import { checkServerAddress, probeServer } from './serverAddress.ts';
import { saveUpdateReturnPath, takeUpdateReturnPath } from './updateReturnPath.ts';

afterEach(() => vi.unstubAllGlobals());

const fullUrl = /^Enter a full server URL, such as /;
const https = 'Use HTTPS to keep your sign-in and personal data encrypted.';
const bare = 'Use the app address only, without a path, password, or query.';

test('takes the bare https address of an app', () => {
  expect(checkServerAddress('  https://My.Host:443/ ')).toBe('https://my.host');
  expect(checkServerAddress('https://my.host:8443?')).toBe('https://my.host:8443');
  expect(checkServerAddress('http://localhost:4600', true)).toBe('http://localhost:4600');
  const refused: [string, RegExp | string][] = [
    ['my.host', fullUrl],
    ['my.host:8443', https],
    ['http://localhost:4600', https],
    ['https://my.host/app', bare],
    ['https://me:secret@my.host', bare],
    ['https://my.host?x=1', bare],
    ['https://my.host#x', bare],
  ];
  for (const [address, reason] of refused) {
    expect(() => checkServerAddress(address), address).toThrow(reason);
  }
  expect(() => checkServerAddress('http://127.0.0.1:4600', true)).toThrow(https);
});

const healthy = { service: 'ostrel-iam', status: 'healthy' };
const unreachable =
  'Could not connect to Ostrel. Check the app URL, network, and server certificate, then try again.';

test.each([
  { answer: Response.json(healthy), reason: null },
  {
    answer: Response.json({ ...healthy, status: 'starting' }),
    reason: 'This address is not a ready Ostrel instance.',
  },
  { answer: new Response('', { status: 404 }), reason: 'Server returned an error.' },
  { answer: new Response('<html>'), reason: unreachable },
  {
    answer: Response.json(healthy),
    from: 'https://other.host/',
    reason: 'The server redirected to another address.',
  },
  { answer: Response.json(healthy), from: 'https://my.host/v2/health', reason: null },
])('a probe ends with: $reason', async ({ answer, from, reason }) => {
  if (from) Object.defineProperty(answer, 'url', { value: from });
  vi.stubGlobal('fetch', async () => answer);
  const probe = probeServer('https://my.host');
  if (reason) await expect(probe).rejects.toThrow(reason);
  else expect(await probe).toBe('https://my.host');
});

test('returns to where the user stood, once and for 15 minutes', () => {
  const values = new Map<string, string>();
  const store = {
    get: (key: string) => values.get(key) ?? null,
    set: (key: string, value: string) => void values.set(key, value),
    remove: (key: string) => void values.delete(key),
  };
  const take = (path: string, at: number, now: number) => {
    saveUpdateReturnPath(store, path, at);
    return takeUpdateReturnPath(store, now);
  };
  expect(take('/notes?a=1#b', 0, 899_999)).toBe('/notes?a=1#b');
  expect(takeUpdateReturnPath(store, 1)).toBe(null);
  expect(take('/notes', 0, 900_000)).toBe(null);
  expect(take('/notes', 5, 4)).toBe(null);
  store.set('ostrel-update-return', '{"path":"//evil.host","at":0}');
  expect(takeUpdateReturnPath(store, 1)).toBe(null);
  store.set('ostrel-update-return', 'no json');
  expect(takeUpdateReturnPath(store, 1)).toBe(null);
});

test('knows what leads out of the app', () => {
  const paths = ['/', '/notes?x#y', '//host', '/\\host', '/a\tb', '/a\nb', 'notes', 'https://x'];
  expect(paths.filter(isInAppPath)).toEqual(['/', '/notes?x#y']);
  const links = [
    'https://x.y',
    'HTTP://x.y',
    'mailto:a@b.c',
    'javascript:alert(1)',
    'file:///x',
    'x.y',
    '/notes',
  ];
  expect(links.filter(isOutsideLink)).toEqual(['https://x.y', 'HTTP://x.y', 'mailto:a@b.c']);
});

test('blocked storage reads as empty and ignores writes', () => {
  const blocked = safeStorage(() => {
    throw new Error('blocked');
  });
  blocked.set('a', 'b');
  blocked.remove('a');
  expect(blocked.get('a')).toBe(null);
});
