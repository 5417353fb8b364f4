import { afterEach, expect, test, vi } from 'vitest';
import { checkServerAddress, probeServer } from './serverAddress.ts';

afterEach(() => vi.unstubAllGlobals());

const fullUrl = /^Enter a full server URL, such as /;
const https = 'Use HTTPS to keep your sign-in and personal data encrypted.';
const bare = 'Use the app address only, without a path, password, or query.';

test('accepts only a plain https address', () => {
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
])('a server check ends with the error: $reason', async ({ answer, from, reason }) => {
  if (from) Object.defineProperty(answer, 'url', { value: from });
  vi.stubGlobal('fetch', async () => answer);
  const probe = probeServer('https://my.host');
  if (reason) await expect(probe).rejects.toThrow(reason);
  else expect(await probe).toBe('https://my.host');
});
