import { useQuery } from '@tanstack/react-query';
import { userQuery } from '#/api/userQuery.ts';
import { getChatFile, listChatFiles } from '#/ui/files/client.ts';

/** A file that a reply made, where its step did not bring the record along. */
export const useMadeFile = (id: string, enabled: boolean) =>
  useQuery(
    userQuery(
      (user) => ['chat-file', user, id],
      async () => (await getChatFile(id)).data,
      enabled,
    ),
  ).data;

/** The upload at a path. What was read of a PDF or a picture lies beside it, with ".md" added. */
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
