/*
 * Reads the user's chat files, in full or by search text, and saves the note on one of them. Both
 * reads have the user in their key, so accounts do not share cached lists.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { setValues } from '#/api/calls.ts';
import { userQuery } from '#/api/userQuery.ts';
import { useSave } from '#/api/useSave.ts';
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
    text !== '',
  );
  // The last results stay as placeholder data while new text loads; callers tell them apart by
  // `isPlaceholderData`.
  return useQuery({ ...found, staleTime: 0, placeholderData: keepPreviousData });
}

/**
 * The first two entries of `changes` repeat the starts of the query keys above and must be renamed
 * with them.
 */
export const useSetChatFileNote = ({ id, name }: ChatFile) =>
  useSave((note: string) => setValues<ChatFile>('PATCH', chatFilePath(id), { note }), {
    changes: [['chat-files'], ['chat-files-search'], ['chat-file']],
    waitsForReads: false,
    ifFailed: `Could not save your words about ${name}.`,
    textOf: (text) => text,
  });
