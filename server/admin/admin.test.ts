/*
 * Tests administration through the API functions that the pages import, so requests, errors and
 * types are covered along with the server. Each test connects to a server of its own and signs in
 * before it calls anything. The key test connects twice to one database file, and deletes the key
 * file in between.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { type AiKeyName, getAiApiKey, getAiSettings } from '#/api/aiAdmin.ts';
import { readData } from '#/api/appData.ts';
import { type ChatModel, listChatModels } from '#/api/chatModels.ts';
import { getAccessToken } from '#/api/tokens.ts';
import type { SearchUsage, StorageUsage, TokenUsage } from '#/shell/admin/records.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { saveAiSettings, saveChatModels } from '../testSaves.ts';

test('a provider key is encrypted in the database and can only be decrypted with the key file', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'ostrel-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'ostrel.db');
  const first = connectToTestServer({ file });
  await signIn();
  const saved = await saveAiSettings({ mojeek_api_key: 'secret-mojeek-key' });
  expect(saved.data).toMatchObject({ mojeek_configured: true, mojeek_stored_key: true });
  expect(JSON.stringify(saved)).not.toContain('secret-mojeek-key');
  expect((await getAiApiKey('mojeek')).data).toEqual({ api_key: 'secret-mojeek-key' });
  // The log beside the database is read too, as the newest records may not have reached the main
  // file. Finding the provider's name proves that the right data was read.
  const written = ['', '-wal'].map((part) => readFileSync(file + part, 'latin1')).join('');
  expect(written).toContain('mojeek');
  expect(written).not.toContain('secret-mojeek-key');

  // The token is kept now, because signing in again below replaces it.
  const headers = { Authorization: `Bearer ${getAccessToken()}` };
  rmSync(`${file}.key`);
  // Closes the database before the second server opens the same file.
  first.app.services.store.close();
  const { app } = connectToTestServer({ file });
  // The key that signs the tokens is encrypted too: a copy of the database alone lets nobody sign in.
  expect((await app.request('/api/v1/iam/user/me', { headers })).status).toBe(401);
  // The password still works without the old key file, so a new token can be had. Only what was
  // encrypted with the lost key stays unreadable.
  await signIn();
  expect((await getAiSettings()).data).toMatchObject({
    mojeek_configured: false,
    mojeek_stored_key_unreadable: true,
  });
  // Here a refusal arrives as a rejected promise that carries the status. 409 means that a key is
  // stored but can't be read.
  await expect(getAiApiKey('mojeek')).rejects.toMatchObject({ status: 409 });
  // The cast lets a name through that the type forbids. Objects inherit `constructor`, so the
  // server must compare names with its own list.
  await expect(getAiApiKey('constructor' as AiKeyName)).rejects.toMatchObject({ status: 404 });
  // Removing a key doesn't need to decrypt it, so an administrator can clear one that is lost.
  expect((await saveAiSettings({ remove_mojeek_api_key: true })).data).toMatchObject({
    mojeek_stored_key: false,
    mojeek_stored_key_unreadable: false,
  });
});

test('chat needs exactly one default model, which is enabled', async () => {
  connectToTestServer();
  await signIn();
  const [first, second] = (await listChatModels(true)).data as [ChatModel, ChatModel];
  // The first list has a default that is disabled, the second has no default at all.
  for (const models of [[{ ...first, enabled: false }, second], [second]]) {
    await expect(saveChatModels(models)).rejects.toMatchObject({ status: 422 });
  }
  expect((await saveChatModels([first])).data).toEqual([first]);
});

test('usage is summed over the requested days', async () => {
  connectToTestServer();
  await signIn();
  // Figures may be null in these records, and then count as 0.
  const total = <Figure extends string>(rows: Record<Figure, number | null>[], figure: Figure) =>
    rows.reduce((sum, row) => sum + (row[figure] ?? 0), 0);
  // Storage has no period, so `days` can be left out.
  const read = <Data>(name: string, days?: number) =>
    readData<Data>(`/api/v1/ai/admin/${name}`, undefined, { days });

  for (const days of [7, 90]) {
    const searches = await read<SearchUsage>('search-usage', days);
    // Days without records must be listed too, or the length would fall short of the number asked
    // for.
    expect([searches.daily.length, searches.daily.at(-1)?.day]).toEqual([days, '2026-03-09']);
    expect(total(searches.providers, 'searches')).toBe(searches.totals.searches);
    expect(total(searches.daily, 'failed')).toBe(searches.totals.failed);

    const tokens = await read<TokenUsage>('token-usage', days);
    expect(total(tokens.models, 'total_tokens')).toBe(tokens.totals.total_tokens);
    expect(total(tokens.daily, 'prompt_tokens')).toBe(tokens.totals.prompt_tokens);
    // Tracking starts with the first recorded day, 89 days before 9 March, whichever period is
    // requested.
    expect(tokens.tracking_since).toBe('2025-12-10T00:00:00Z');
  }
  const storage = await read<StorageUsage>('storage');
  expect(total([...storage.files, ...storage.databases], 'size_bytes')).toBe(storage.total_bytes);
});
