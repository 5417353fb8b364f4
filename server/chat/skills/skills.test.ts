/*
 * Tests the skill routes through the client functions, against a fresh test server and a signed-in
 * user for each test. The tests lean on the sample data, where shopping already has an override
 * with a newer shipped text waiting. They cover versions, merging, counting of uses and importing.
 */
import { beforeEach, expect, test } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData } from '#/api/appData.ts';
import { postChatMessage } from '#/apps/chat/client.ts';
import { importSkill } from '#/apps/chat/skills/client.ts';
import type {
  ChatSkill,
  SkillChange,
  SkillUses,
  SkillVersion,
} from '#/apps/chat/skills/records.ts';
import { connectToTestServer, signIn } from '../../testBed.ts';
import { createChatSession } from '../../testSaves.ts';

const skills = '/api/v1/ai/chat/skills';
const read = <T>(path: string) => readData<T>(`${skills}/${path}`);
const choose = (choice: string, ostrel_version_id: string) =>
  apiRequest({
    url: `${skills}/shopping/change`,
    method: 'POST',
    data: { choice, ostrel_version_id },
  });

const saveSkillText = (name: string, data: object) =>
  requestData<{ version_id: string }>({ url: `${skills}/${name}/text`, method: 'PUT', data });

let user: string;
beforeEach(async () => {
  user = connectToTestServer().app.userId;
  await signIn();
});

// The second save passes the version_id of the first and so overwrites it, while the third passes
// none and adds a version. Three saves thus leave two user versions above the shipped one.
test('the first save creates an override, and each visit one version', async () => {
  const shipped = await read<ChatSkill>('tailor-cv');
  const { version_id } = await saveSkillText('tailor-cv', { ...shipped, body: 'One' });
  await saveSkillText('tailor-cv', { ...shipped, body: 'Two', version_id });
  await saveSkillText('tailor-cv', { ...shipped, body: 'Another visit' });
  expect(await read<SkillVersion[]>('tailor-cv/versions')).toMatchObject([
    { is_active: true },
    { id: version_id },
    { owner: 'ostrel', is_base: true },
  ]);
  expect(await read(`tailor-cv/versions/${version_id}`)).toMatchObject({ body: 'Two' });
  // Removing the override makes the shipped text active again, and the comparison covers its dates
  // and source too.
  await apiRequest({ url: `${skills}/tailor-cv/override/remove`, method: 'POST' });
  expect(await read('tailor-cv')).toEqual(shipped);
});

test('a shipped change is merged by lines, unless both changed the same ones', async () => {
  const { merged, ostrel } = await read<SkillChange>('shopping/change');
  expect(merged).toMatch(/a used one first.*Count delivery/s);
  // ostrel-1 is the base and not the waiting text, so choosing it is refused as outdated.
  await expect(choose('add', 'ostrel-1')).rejects.toMatchObject({ status: 409 });

  // This replaces the whole text, including the place where the shipped change adds its lines, so
  // no merge is possible.
  await saveSkillText('shopping', { title: 'Shopping', description: '', body: 'Buy nothing.' });
  expect(await read('shopping/change')).toMatchObject({ merged: null });
  await choose('keep', ostrel.id);
  expect(await read('shopping')).toMatchObject({ body: 'Buy nothing.', has_ostrel_update: false });
  // After 'keep' the newest text counts as reviewed, so there is nothing left to compare.
  await expect(read('shopping/change')).rejects.toMatchObject({ status: 404 });
});

test('uses are counted from the replies, and returned page by page', async () => {
  const { id } = await createChatSession(user);
  const message = { content: 'I spent 2 on stamps', file_ids: [], skill: 'write-cover-letter' };
  // Reading each answer to its end waits for the reply to finish before the next message goes out.
  // 21 is one more than a page holds, so the second page has a single use.
  for (let sent = 0; sent < 21; sent += 1) await (await postChatMessage(user, id, message)).text();
  expect(await read<SkillUses>('write-cover-letter/uses')).toMatchObject({
    weekly_counts: [0, 0, 0, 0, 0, 0, 0, 21],
    first_week: '2026-01-19',
    items_saved: 21,
    saved_kind: 'transaction',
    override_uses: null,
    next_page: 2,
  });
  expect(await read('write-cover-letter/uses?page=2')).toMatchObject({
    uses: [{ session_id: id, items: [{ title: 'Stamps' }] }],
    next_page: null,
  });
}, 30_000);

test('an import reads the header of the file', async () => {
  // Covers Windows line endings, a quoted value, an accent in the name and a description folded
  // over indented lines.
  const text =
    '---\r\nname: "Café Visits"\r\ndescription: >\r\n  Use when\r\n  thirsty\r\n---\r\nGo.';
  expect(await importSkill({ text, other_files: ['a.png'] })).toMatchObject({
    skill: { name: 'cafe-visits', description: 'Use when thirsty', body: 'Go.', source: 'yours' },
    left_out: 1,
  });
  // Without a header or a heading there is nothing to name the skill by.
  await expect(importSkill({ text: 'Go.', other_files: [] })).rejects.toMatchObject({
    status: 422,
  });
});
