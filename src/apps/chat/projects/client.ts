import { useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData, useWrite } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { chatQueryKeys } from '../client.ts';
import type { ChatProject, ProjectFields } from './records.ts';

const projects = '/api/v1/ai/chat/projects';
const projectUrl = (id: string) => serverPath`/api/v1/ai/chat/projects/${id}`;
const projectsKey = (user: string | undefined) => ['chat-projects', user];

/** All that is read again after a chat or a project has changed. */
export const chatListKeys = (user: string | undefined) => [
  chatQueryKeys.conversations(user),
  projectsKey(user),
  chatQueryKeys.searches(user),
  ['chat-events', user],
];

export function useChatProjects() {
  const user = useCurrentUser()?.id;
  return useQuery({
    queryKey: projectsKey(user),
    queryFn: ({ signal }) => readData<ChatProject[]>(projects, signal),
    enabled: Boolean(user),
  });
}

/** Without an id it makes a new project. */
export function useSaveProject(id: string | undefined, onSaved: (saved: ChatProject) => void) {
  return useWrite(
    (data: ProjectFields) =>
      requestData<ChatProject>(
        id ? { url: projectUrl(id), method: 'PUT', data } : { url: projects, method: 'POST', data },
      ),
    { changes: chatListKeys(useCurrentUser()?.id), onSaved: (_sent, saved) => onSaved(saved) },
  );
}

export function useDeleteProject(onSaved: () => void) {
  return useWrite((id: string) => apiRequest({ url: projectUrl(id), method: 'DELETE' }), {
    changes: chatListKeys(useCurrentUser()?.id),
    // Its page leaves at once, or it would say "Project not found" until the chats have been read.
    waitsForReads: false,
    onSaved,
  });
}
