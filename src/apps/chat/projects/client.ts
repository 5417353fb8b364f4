import { useQuery } from '@tanstack/react-query';
import { readData, requestData, requestDeletion, useWrite } from '#/api/appData.ts';
import { madeIn, saysAll } from '#/api/lostAnswers.ts';
import { type Edit, onNewest, readOneOf } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import { chatQueryKeys } from '../client.ts';
import { type ChatProject, type ProjectFields, pickProjectFields } from './records.ts';

const projects = '/api/v1/ai/chat/projects';
const projectUrl = (id: string) => serverPath`/api/v1/ai/chat/projects/${id}`;
const projectsKey = (user: string | undefined) => ['chat-projects', user];

/** The queries to refetch after a chat or a project has changed. */
export const chatListKeys = (user: string | undefined) => [
  chatQueryKeys.conversations(user),
  projectsKey(user),
  chatQueryKeys.searches(user),
  ['chat-events', user],
];

const projectsQuery = () =>
  userQuery(projectsKey, ({ signal }) => readData<ChatProject[]>(projects, signal));

export const useChatProjects = () => useQuery(projectsQuery());

/** Creates a project, or changes the one with the given id. */
export function useSaveProject(id: string | undefined, onSaved: (saved: ChatProject) => void) {
  const user = useCurrentUser()?.id;
  const make = ({ to: data }: Edit<ProjectFields>) =>
    requestData<ChatProject>({ url: projects, method: 'POST', data });
  const change = (url: string) =>
    onNewest<ProjectFields, ChatProject>({
      read: async () => pickProjectFields(await readOneOf<ChatProject>(projects, id)),
      put: (data) => requestData({ url, method: 'PUT', data }),
      texts: ['description', 'instructions'],
    });
  return useWrite<Edit<ProjectFields>, ChatProject>(id ? change(projectUrl(id)) : make, {
    changes: chatListKeys(user),
    scope: id && projectUrl(id),
    madeIn: id
      ? undefined
      : madeIn(projectsQuery(), (listed, { to }) =>
          listed.filter((one) => saysAll(one, { name: to.name })),
        ),
    onSaved: (_sent, saved) => onSaved(saved),
  });
}

export function useDeleteProject(onSaved: () => void) {
  return useWrite((id: string) => requestDeletion(projectUrl(id)), {
    changes: chatListKeys(useCurrentUser()?.id),
    // Leave its page at once, or it would show "Project not found" until the chats are loaded.
    waitsForReads: false,
    onSaved,
  });
}
