import { expect, test } from 'vitest';
import { type Answer, apiRequest } from '#/api/apiRequest.ts';
import { chatFilePath, getChatFileText, listChatFiles } from '#/ui/files/client.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { connectToTestServer, signIn } from '../testBed.ts';

test('keeps an uploaded file, its text and its note, and finds it by its path', async () => {
  connectToTestServer();
  await signIn();
  const upload = (name: string, text: string) => {
    const data = new FormData();
    data.set('file', new File([text], name));
    return apiRequest<Answer<ChatFile>>({ url: '/api/v1/ai/chat/files', method: 'POST', data });
  };

  await expect(upload('tool.exe', 'x')).rejects.toMatchObject({ status: 415 });
  const { data: file } = await upload('Ideas.md', 'A boat');
  expect(file).toMatchObject({ kind: 'text', size_bytes: 6, text_state: 'read', note: null });
  expect((await getChatFileText(file.id)).data).toEqual({ text: 'A boat', truncated: false });

  await apiRequest({ url: chatFilePath(file.id), method: 'PATCH', data: { note: 'For May' } });
  expect((await listChatFiles('', file.path)).data.files).toMatchObject([
    { id: file.id, note: 'For May' },
  ]);
});
