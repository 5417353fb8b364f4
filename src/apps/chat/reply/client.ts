import { useQuery } from '@tanstack/react-query';
import { userQuery } from '#/api/userQuery.ts';
import { getChatFile, listChatFiles } from '#/ui/files/client.ts';

/** A file that a reply created, if its step didn't include the record. */
export const useMadeFile = (id: string, enabled: boolean) =>
  useQuery(
    userQuery(
      (user) => ['chat-file', user, id],
      async () => (await getChatFile(id)).data,
      enabled,
    ),
  ).data;

/** The upload at a path. The text of a PDF or picture is next to it, with ".md" appended. */
export function useUploadedFile(path: string | undefined) {
  const name = path?.split('/').at(-1)?.replace(/\.md$/, '');
  const { data } = useQuery(
    userQuery(
      (user) => ['chat-file-path', user, path],
      async () => (await listChatFiles(name)).data,
      path !== undefined,
    ),
  );
  return data?.files.find((file) => file.path === path || `${file.path}.md` === path);
}
