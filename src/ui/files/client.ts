import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { type Answer, apiRequest } from '#/api/apiRequest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { ChatFile, ChatFileList, ChatFileText } from './records.ts';
import { readBytes, useServerBytes } from './serverBytes.ts';

/** The files that match a search query, or the one at a workspace path. */
export const listChatFiles = (q = '', path?: string) =>
  apiRequest<Answer<ChatFileList>>({
    url: '/api/v1/ai/chat/files',
    method: 'GET',
    params: { q, path },
  });

export const chatFilePath = (id: string) => serverPath`/api/v1/ai/chat/files/${id}`;

export const getChatFile = (id: string) =>
  apiRequest<Answer<ChatFile>>({ url: chatFilePath(id), method: 'GET' });

export const getChatFileText = (id: string) =>
  apiRequest<Answer<ChatFileText>>({ url: `${chatFilePath(id)}/text`, method: 'GET' });

export const getChatFileContent = (id: string, signal?: AbortSignal) =>
  readBytes(`${chatFilePath(id)}/content`, signal);

export const getChatFilePreview = (id: string, signal?: AbortSignal) =>
  readBytes(`${chatFilePath(id)}/preview`, signal);

/** The image of a PDF page; pages start at 1. */
export const getChatFilePage = (id: string, page: number, signal?: AbortSignal) =>
  readBytes(`${chatFilePath(id)}/pages/${page}`, signal);

export const useChatFileMeta = (id: string) => useFileRead('chat-file', id, () => getChatFile(id));

/** The newest known version of a file record. */
export function useChatFile(known: ChatFile) {
  const read = useChatFileMeta(known.id);
  const isNewer = read.data && new Date(read.data.updated_at) >= new Date(known.updated_at);
  return { file: isNewer ? read.data : known, isError: read.isError };
}

export const useChatFileText = (id: string) =>
  useFileRead('chat-file-text', id, () => getChatFileText(id));

/** The image at a workspace path; `isMissing` if there is none or the request failed. */
export function useWorkspacePicture(path: string) {
  const { data, isError } = useFileRead('chat-file-path', path, () => listChatFiles('', path));
  const isPicture = (file: ChatFile) => file.path === path && file.kind === 'image';
  const file = data?.files.find(isPicture);
  return { file, isMissing: !file && (data !== undefined || isError) };
}

/**
 * Queries data about a file, unless its id is still empty. It is refetched whenever the file is opened, because the
 * assistant may have rewritten it.
 */
function useFileRead<T>(what: string, of: string, read: () => Promise<Answer<T>>) {
  const file = userQuery(
    (user) => [what, user, of],
    async () => (await read()).data,
    of !== '',
  );
  return useQuery({ ...file, staleTime: 0 });
}

/**
 * The bytes of a file, cached per version, with a local URL (`url`) while they are in use. `what` is a
 * page number, the "content" or the "preview".
 */
export function useChatFileBlob(
  id: string,
  what: number | 'content' | 'preview',
  enabled = true,
  version = '',
) {
  const user = useCurrentUser();
  return useServerBytes(
    ['chat-file-blob', user?.id, id, what, version],
    (signal) => {
      if (typeof what === 'number') return getChatFilePage(id, what, signal);
      return (what === 'content' ? getChatFileContent : getChatFilePreview)(id, signal);
    },
    enabled && id !== '' && user !== null,
  );
}

/**
 * The same bytes as a `picture`, to be spread onto an `img`. An image that the browser can't decode,
 * such as some photos, counts as failed too.
 */
export function useChatFilePicture(...wanted: Parameters<typeof useChatFileBlob>) {
  const { url, isError } = useChatFileBlob(...wanted);
  const [undrawnUrl, setUndrawnUrl] = useState<string>();
  const isUndrawn = url !== undefined && url === undrawnUrl;
  return {
    picture: url && !isUndrawn ? { src: url, onError: () => setUndrawnUrl(url) } : undefined,
    isError: isError || isUndrawn,
  };
}
