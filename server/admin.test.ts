/*
 * Tests the administration routes with requests handed straight to the app, without a network.
 * `connect` creates an app with a fixed clock, signs in as the demo user and returns a function
 * that sends requests with that user's token. An app lives in memory unless a test names a file,
 * which the key test does to open the same database twice.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createApp } from './app.ts';

/**
 * The fixed clock makes 9 March 2026 the last day in the usage figures.
 */
async function connect(file = ':memory:') {
  const app = createApp({ file, now: () => new Date('2026-03-09T09:30:00Z'), say: () => {} });
  const request = async (path: string, method = 'GET', body?: object, token?: string) => {
    const answer = await app.request(`/api/v1${path}`, {
      method,
      ...(body && { body: JSON.stringify(body) }),
      headers: { Authorization: `Bearer ${token}` },
    });
    // Puts the status beside the fields of the body, so one match can check both. The body must be
    // JSON: an empty 204 answer would fail here.
    return { status: answer.status, ...(await answer.json()) };
  };
  const signIn = { login: 'demo', password: 'demo' };
  const { data } = await request('/iam/auth/password/sign-in', 'POST', signIn);
  return (path: string, method?: string, body?: object) =>
    request(`/ai/admin${path}`, method, body, data.access_token);
}

test('a provider key is locked in the database and opens only with the key beside it', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'ostrel-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'ostrel.db');
  const send = await connect(file);
  const saved = await send('/settings', 'PUT', { mojeek_api_key: 'secret-mojeek-key' });
  expect(saved.data).toMatchObject({ mojeek_configured: true, mojeek_stored_key: true });
  expect(JSON.stringify(saved)).not.toContain('secret-mojeek-key');
  expect(await send('/settings/keys/mojeek')).toMatchObject({
    data: { api_key: 'secret-mojeek-key' },
  });
  // Recent writes may still be in the write-ahead log beside the database, so both files are
  // searched. Latin-1 turns every byte into one character, which keeps plain text findable among
  // binary data.
  const written = ['', '-wal'].map((part) => readFileSync(file + part, 'latin1')).join('');
  // Shows that the saved record is in the text just read, without which the next check would prove
  // nothing.
  expect(written).toContain('mojeek');
  expect(written).not.toContain('secret-mojeek-key');

  // Without the key file the second app still finds the stored key but can't unlock it.
  rmSync(`${file}.key`);
  const later = await connect(file);
  expect((await later('/settings')).data).toMatchObject({
    mojeek_configured: false,
    mojeek_stored_key_unreadable: true,
  });
  expect(await later('/settings/keys/mojeek')).toMatchObject({ status: 409 });
  // Every plain object inherits a `constructor`, so a bare property lookup would find something
  // under this name.
  expect(await later('/settings/keys/constructor')).toMatchObject({ status: 404 });
  const removed = await later('/settings', 'PUT', { remove_mojeek_api_key: true });
  expect(removed.data).toMatchObject({
    mojeek_stored_key: false,
    mojeek_stored_key_unreadable: false,
  });
});

test('chat needs exactly one model that is its default and switched on', async () => {
  const send = await connect();
  const { data: models } = await send('/settings/chat-models');
  const save = (changed: object[]) => send('/settings/chat-models', 'PUT', { models: changed });
  // Refused because the default is switched off. The next list is refused because its only model
  // isn't the default.
  expect(await save([{ ...models[0], enabled: false }, models[1]])).toMatchObject({ status: 422 });
  expect(await save([models[1]])).toMatchObject({ status: 422 });
  expect(await save([models[0]])).toMatchObject({ status: 200, data: [models[0]] });
});

test('usage adds up over the days asked for', async () => {
  const send = await connect();
  const total = (rows: Record<string, number>[], figure: string) =>
    rows.reduce((sum, row) => sum + (row[figure] ?? 0), 0);
  for (const days of [7, 90]) {
    const { data: searches } = await send(`/search-usage?days=${days}`);
    // Each day asked for has an entry, and the last one is today.
    expect([searches.daily.length, searches.daily.at(-1).day]).toEqual([days, '2026-03-09']);
    expect(total(searches.providers, 'searches')).toBe(searches.totals.searches);
    expect(total(searches.daily, 'failed')).toBe(searches.totals.failed);

    const { data: tokens } = await send(`/token-usage?days=${days}`);
    expect(total(tokens.models, 'total_tokens')).toBe(tokens.totals.total_tokens);
    expect(total(tokens.daily, 'prompt_tokens')).toBe(tokens.totals.prompt_tokens);
    // The samples cover 90 days up to 9 March, so they begin on 10 December. The date is the same
    // when only 7 days are asked for.
    expect(tokens.tracking_since).toBe('2025-12-10T00:00:00Z');
  }
  const { data: storage } = await send('/storage');
  expect(total([...storage.files, ...storage.databases], 'size_bytes')).toBe(storage.total_bytes);
});
