import { useQuery } from '@tanstack/react-query';
import { useCurrentUser } from '#/api/tokens.ts';
import { getChatFile, listChatFiles } from '#/ui/files/client.ts';

/** A file that a reply made, where its step did not bring the record along. */
export function useMadeFile(id: string, enabled: boolean) {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['chat-file', user?.id, id],
    queryFn: async () => (await getChatFile(id)).data,
    enabled: enabled && user !== null,
  }).data;
}

/** The upload at a path. What was read of a PDF or a picture lies beside it, with ".md" added. */
export function useUploadedFile(path: string | undefined) {
  const user = useCurrentUser();
  const name = path?.split('/').at(-1)?.replace(/\.md$/, '');
  const { data } = useQuery({
    queryKey: ['chat-file-path', user?.id, path],
    queryFn: async () => (await listChatFiles(name)).data,
    enabled: path !== undefined && user !== null,
  });
  return data?.files.find((file) => file.path === path || `${file.path}.md` === path);
}
