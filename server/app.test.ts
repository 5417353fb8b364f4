/*
 * Sends raw requests to the whole server to check what its shared layers do: undoing failed
 * writes, refusing bad bodies and compressing answers. Each test gets a new server with `demo`
 * signed in, and `send` adds that account's token.
 */
import { gunzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getAccessToken } from '#/api/tokens.ts';
import { connectToTestServer, signIn } from './testBed.ts';
import { Wallet } from './wallet/wallet.ts';

let server: ReturnType<typeof connectToTestServer>;

beforeEach(async () => {
  server = connectToTestServer();
  await signIn();
});
afterEach(() => vi.restoreAllMocks());

/**
 * Takes the method and path as one text, such as `GET wallet/goals`. Given headers come last, so
 * an empty `Authorization` replaces the token.
 */
const send = (request: string, body?: BodyInit, headers: Record<string, string> = {}) => {
  const [method, path] = request.split(' ');
  return server.app.request(`/api/v1/${path}`, {
    method,
    body,
    headers: { Authorization: `Bearer ${getAccessToken()}`, ...headers },
  });
};

function upload(megabytes: number): FormData {
  const form = new FormData();
  form.set('file', new File([new Uint8Array(megabytes * 1024 * 1024)], 'long.docx'));
  return form;
}

test('a request that fails between two saves leaves neither', async () => {
  const wallet = new Wallet(server.app.services.store, server.app.userId);
  const before = wallet.accounts();
  // Kept before the spy takes its place, so the mock can still do the real work.
  const { addAccount } = Wallet.prototype;
  // The server logs unexpected errors, and this one is on purpose.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Saves the account first and throws afterwards: a mock that only threw would leave nothing to
  // undo.
  vi.spyOn(Wallet.prototype, 'addAccount').mockImplementation((...account) => {
    addAccount.apply(wallet, account);
    throw new Error('The disk is full');
  });
  const goal = { name: 'Sofa', currency: 'EUR', amount: '600', icon: null, color: null };
  expect((await send('POST wallet/goals', JSON.stringify(goal))).status).toBe(500);
  expect(wallet.accounts()).toEqual(before);
});

test('a body that is too large or malformed is a client error', async () => {
  // Valid brackets, nested 100,000 deep, so it is the depth and not the syntax that has to be
  // refused.
  const deep = `{"version":2,"home":${'['.repeat(100_000)}${']'.repeat(100_000)}}`;
  const multipart = { 'Content-Type': 'multipart/form-data; boundary=x' };
  const stranger = { ...multipart, Authorization: '' };
  // In order: too large when signed in, too large when signed out, too large by its declared
  // length alone, an upload of 3 MB that is allowed, a form without parts, and the deep JSON. The
  // first and fourth show that files have a higher limit than other bodies.
  const answers = [
    await send('POST wallet/goals', ' '.repeat(3_000_000)),
    await send('POST iam/auth/password/sign-in', ' '.repeat(3_000_000), stranger),
    await send('POST ai/chat/files', '', { ...multipart, 'Content-Length': '300000000' }),
    await send('POST ai/chat/files', upload(3)),
    await send('POST ai/chat/files', 'no parts', multipart),
    await send('PUT iam/user/me/dashboards', deep),
  ];
  expect(answers.map(({ status }) => status)).toEqual([413, 413, 413, 201, 400, 422]);
});

test('a large answer is compressed for clients that support it', async () => {
  const plain = await (await send('GET wallet/transactions')).text();
  const packed = await send('GET wallet/transactions', undefined, {
    'Accept-Encoding': 'br, gzip',
  });
  // Brotli is offered first, yet the answer is gzip.
  expect(packed.headers.get('Content-Encoding')).toBe('gzip');
  expect(gunzipSync(await packed.arrayBuffer()).toString()).toBe(plain);
  // Reading this answer as JSON without unpacking it shows that a small one stays uncompressed.
  const small = await send('GET wallet/goals', undefined, { 'Accept-Encoding': 'gzip' });
  expect((await small.json()).data).toHaveLength(2);
});
