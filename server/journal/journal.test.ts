/*
 * Exercises the journal routes end to end, from the app's own client helpers to the test server
 * and back, with no direct calls into the server classes. Before each test a fresh connection is
 * made, a user signs in and one journal is created, whose id the helpers read from a shared
 * variable. The tests then cover what depends on several classes at once: time zones, literal
 * search, a reflection that turns into an entry, and who may read or reuse a recording. Refusals
 * are recognised by status alone, so wording can change freely.
 */
import { beforeEach, expect, test } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData } from '#/api/appData.ts';
import { listUsers, passwordSignUp } from '#/api/iam.ts';
import { getAccessToken } from '#/api/tokens.ts';
import {
  entryUrl,
  journalMediaUrl,
  journalUrl,
  uploadJournalAudio,
} from '#/apps/journal/client.ts';
import {
  type Journal,
  type JournalEntry,
  type JournalSearchPage,
  noteItems,
  type ReflectionSession,
  voiceNoteItem,
} from '#/apps/journal/records.ts';
import { readBytes } from '#/ui/files/serverBytes.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { approveUser, saveAiSettings } from '../testSaves.ts';

const post = <T>(url: string, data?: object) => requestData<T>({ url, method: 'POST', data });
const remove = (url: string) => apiRequest({ url, method: 'DELETE' });
const refusal = (status: number) => expect.objectContaining({ status });
/**
 * The bytes need not be real audio: the upload route looks only at the declared type and at the
 * size being above zero.
 */
const audio = {
  blob: new Blob(['sound'], { type: 'audio/webm' }),
  mimeType: 'audio/webm',
  duration: 1,
};

/**
 * Replaced before each test. The helper below reads it when called, so it must not be used before
 * beforeEach has finished.
 */
let journal: string;
const write = (occurred_at: string, items = noteItems('Text')) =>
  post<JournalEntry>(`${journalUrl(journal)}/entries`, { occurred_at, items });

beforeEach(async () => {
  // The tests compare whole lists with toEqual, so they need a journal that holds nothing but what
  // they write themselves.
  connectToTestServer({ sample: false });
  await signIn();
  // The route accepts a space only if its id equals that of the signed-in user, and refuses others
  // with 403. That id is the sub claim in the middle part of the access token, so signing in has
  // to come first.
  const { sub } = JSON.parse(atob(getAccessToken()?.split('.')[1] ?? ''));
  const made = { name: 'Journal', privacy: 'private_to_user' };
  journal = (await post<Journal>(`/api/v1/journal/spaces/${sub}/journals`, made)).id;
});

test('days and anniversaries use the requested time zone', async () => {
  // Half past eleven at night in UTC is already 00:30 on 9 March in Berlin, which is one hour
  // ahead then. The same entry therefore falls on different days in the two zones.
  const late = await write('2025-03-08T23:30:00Z');
  // Outside the March 2025 range, and in the very year that on-this-day is asked about, so it must
  // appear in none of the results below.
  await write('2026-03-09T08:00:00Z');
  const read = (path: string, params: object) =>
    readData(`${journalUrl(journal)}/${path}`, undefined, params);
  const march = { from: '2025-03-01', to: '2025-03-31' };
  expect(await read('days', { ...march, tz: 'Europe/Berlin' })).toEqual([
    { date: '2025-03-09', entry_count: 1, draft_reflection_count: 0 },
  ]);
  // Only the date matters here; toMatchObject ignores the two counts.
  expect(await read('days', { ...march, tz: 'UTC' })).toMatchObject([{ date: '2025-03-08' }]);
  expect(await read('on-this-day', { date: '2026-03-09', tz: 'Europe/Berlin' })).toEqual([late]);
  // In UTC the older entry belongs to 8 March, so 9 March has no anniversary.
  expect(await read('on-this-day', { date: '2026-03-09', tz: 'UTC' })).toEqual([]);
});

test('a search takes its words literally, and returns a snippet around them', async () => {
  // The 40 repetitions put 200 characters before the match, well past the 60 at which the snippet
  // is cut at the front. The asterisks check that Markdown is gone from the result.
  await write(
    '2026-03-01T08:00:00Z',
    noteItems(`Title\n\n${'word '.repeat(40)}**C++ (again)** here`),
  );
  // Shares the letter and the word with the other entry but lacks the literal "c++ (", so a total
  // of 1 shows that punctuation counts.
  await write('2026-03-02T08:00:00Z', noteItems('c again'));
  const url = `${journalUrl(journal)}/entries/search`;
  const { total, entries } = await readData<JournalSearchPage>(url, undefined, { q: 'c++ (' });
  expect(total).toBe(1);
  expect(entries[0]?.snippet).toMatch(/^…(word )+C\+\+ \(again\) here$/);
});

test('a reflection is kept once, and its recordings are removed with its entry', async () => {
  const start = { preset_key: 'open-check-in', session_date: '2026-03-09' };
  // Without a key in the settings, starting is refused with 503 before anything is stored. The
  // same request succeeds after the next line.
  await expect(post(`${journalUrl(journal)}/reflections`, start)).rejects.toEqual(refusal(503));
  await saveAiSettings({ deepseek_api_key: 'sk-test' });
  const { id } = await post<ReflectionSession>(`${journalUrl(journal)}/reflections`, start);
  const url = `/api/v1/journal/reflections/${id}`;
  const asset = await uploadJournalAudio(journal, audio);
  // Sending the recording with a turn makes the reflection its holder, which is why it disappears
  // later together with the reflection.
  await post(`${url}/turns`, { content: 'Well', audio_asset_id: asset });
  const keep = () => post<{ entry: JournalEntry }>(`${url}/keep`, { prose: 'Well' });
  const { entry } = await keep();
  // The second call must return the existing entry. If it added another, the list on the next line
  // would hold two.
  await keep();
  expect(await readData(`${journalUrl(journal)}/entries`)).toEqual([entry]);
  await expect(post(`${url}/turns`, { content: 'Late' })).rejects.toEqual(refusal(409));

  // Deleting the entry also deletes the reflection it came from, and through that the recording,
  // as the two 404s confirm.
  await remove(entryUrl(entry.id));
  await expect(readData(url)).rejects.toEqual(refusal(404));
  await expect(readBytes(journalMediaUrl(journal, asset))).rejects.toEqual(refusal(404));
});

test('a recording belongs to one entry and one user', async () => {
  const asset = await uploadJournalAudio(journal, audio);
  const items = [...noteItems('Said'), voiceNoteItem(asset, audio, 'Said')];
  const entry = await write('2026-03-09T08:00:00Z', items);
  // The recording already belongs to the first entry, so a second entry with the same items is
  // refused although its text is fine.
  await expect(write('2026-03-09T08:00:00Z', items)).rejects.toEqual(refusal(422));
  expect(await (await readBytes(journalMediaUrl(journal, asset))).text()).toBe('sound');
  // Only the blob's type differs; mimeType still says audio/webm. The expected 422 thus depends on
  // the blob's own type reaching the route's check.
  const page = { ...audio, blob: new Blob(['<script>'], { type: 'text/html' }) };
  await expect(uploadJournalAudio(journal, page)).rejects.toEqual(refusal(422));

  await passwordSignUp({ username: 'anna', email: 'anna@example.com', password: 'secret123' });
  // Listing and approving happen while the first user is still signed in. The newcomer is taken to
  // be last on the page.
  const waiting = (await listUsers({ page: 0, page_size: 25 })).data.page_items.at(-1);
  await approveUser(waiting?.id ?? '');
  await signIn('anna', 'secret123');
  // The answer is 404 and not 403: lookups search only the records of the user who asks, so
  // another user's data looks the same as data that does not exist.
  await expect(readBytes(journalMediaUrl(journal, asset))).rejects.toEqual(refusal(404));
  await expect(readData(entryUrl(entry.id))).rejects.toEqual(refusal(404));
});
