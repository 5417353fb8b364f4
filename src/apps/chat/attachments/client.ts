import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { requestData, useWrite } from '#/api/appData.ts';
import { userQuery } from '#/api/userQuery.ts';
import { chatFilePath, listChatFiles } from '#/ui/files/client.ts';
import type { ChatFile } from '#/ui/files/records.ts';

/** Refetched at every opening: uploads and replies add files all the time. */
export function useChatFiles(enabled: boolean) {
  const files = userQuery(
    (user) => ['chat-files', user],
    async () => (await listChatFiles()).data,
    enabled,
  );
  return useQuery({ ...files, staleTime: 0 });
}

export function useChatFileSearch(text: string) {
  const found = userQuery(
    (user) => ['chat-files-search', user, text],
    async () => (await listChatFiles(text)).data,
    text.trim() !== '',
  );
  return useQuery({ ...found, staleTime: 0, placeholderData: keepPreviousData });
}

export const setChatFileNote = (id: string, note: string) =>
  requestData<ChatFile>({ url: chatFilePath(id), method: 'PATCH', data: { note } });

export const useSetChatFileNote = (id: string, onSaved: (file: ChatFile) => void) =>
  useWrite((note: string) => setChatFileNote(id, note), {
    changes: [['chat-files'], ['chat-files-search'], ['chat-file']],
    waitsForReads: false,
    onSaved: (_note, file) => onSaved(file),
  });
