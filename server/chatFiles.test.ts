/*
 * Runs the chat file routes against an app whose store lives in memory: sign in, upload a refused
 * and an accepted file, read the text back, patch the note, then search by path. The steps build
 * on each other, as the later ones need the token and the stored file.
 */
import { expect, test } from 'vitest';
import type { ChatFile } from '#/ui/files/records.ts';
import { createApp } from './app.ts';

test('keeps an uploaded file, its text and its note, and finds it by its path', async () => {
  const app = createApp({ file: ':memory:', say: () => {} });
  const send = async (method: string, url: string, body?: BodyInit) => {
    const answer = await app.request(`/api/v1${url}`, {
      method,
      headers: { Authorization: `Bearer ${token}` },
      ...(body && { body }),
    });
    return { status: answer.status, ...(await answer.json()) };
  };
  // `send` reads this on each call, so the sign-in goes out with an empty token and the calls
  // after it with the real one.
  let token = '';
  const login = JSON.stringify({ login: 'demo', password: 'demo' });
  token = (await send('POST', '/iam/auth/password/sign-in', login)).data.access_token;
  const upload = (name: string, text: string) => {
    const form = new FormData();
    form.set('file', new File([text], name));
    return send('POST', '/ai/chat/files', form);
  };

  expect(await upload('tool.exe', 'x')).toMatchObject({ status: 415 });
  const file: ChatFile = (await upload('Ideas.md', 'A boat')).data;
  expect(file).toMatchObject({ kind: 'text', size_bytes: 6, text_state: 'read', note: null });
  expect(await send('GET', `/ai/chat/files/${file.id}/text`)).toMatchObject({
    data: { text: 'A boat', truncated: false },
  });

  await send('PATCH', `/ai/chat/files/${file.id}`, JSON.stringify({ note: 'For May' }));
  const found = await send('GET', `/ai/chat/files?q=&path=${encodeURIComponent(file.path)}`);
  expect(found.data.files).toMatchObject([{ id: file.id, note: 'For May' }]);
});
