import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { requestData, useWrite } from '#/api/appData.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { chatFilePath, listChatFiles } from '#/ui/files/client.ts';
import type { ChatFile } from '#/ui/files/records.ts';

/** Read anew at every opening: uploads and replies add files all the time. */
export function useChatFiles(enabled: boolean) {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['chat-files', user?.id],
    queryFn: async () => (await listChatFiles()).data,
    enabled: enabled && user !== null,
    staleTime: 0,
  });
}

export function useChatFileSearch(text: string) {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['chat-files-search', user?.id, text],
    queryFn: async () => (await listChatFiles(text)).data,
    enabled: text.trim() !== '' && user !== null,
    staleTime: 0,
    placeholderData: keepPreviousData,
  });
}

export const setChatFileNote = (id: string, note: string) =>
  requestData<ChatFile>({ url: chatFilePath(id), method: 'PATCH', data: { note } });

export const useSetChatFileNote = (id: string, onSaved: (file: ChatFile) => void) =>
  useWrite((note: string) => setChatFileNote(id, note), {
    changes: [['chat-files'], ['chat-files-search'], ['chat-file']],
    waitsForReads: false,
    onSaved: (_note, file) => onSaved(file),
  });
