import { useQuery } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { create, fieldsAt, recordSender, remove } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { type Call, listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SavedForm, useSave } from '#/api/useSave.ts';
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

type ProjectEdit = Edit<Partial<ProjectFields>>;

const changeProject = recordSender('chat/project', ({ id }: ProjectEdit & { id: string }) => ({
  read: () => fieldsAt({ read: projects, id }, pickProjectFields),
  put: (data) => ({ url: projectUrl(id), method: 'PUT', data }),
  texts: ['description', 'instructions'],
}));

/** Changes a project, or creates one. */
export const useSaveProject = (project: ChatProject | undefined, form: SavedForm) =>
  useSave(
    ({ from, to }: ProjectEdit): Call<ChatProject> =>
      project
        ? changeProject({ id: project.id, from, to })
        : listedIn(
            projectsQuery(),
            create({ url: projects, data: to, changedBy: `PUT ${projects}/{id}` }),
          ),
    {
      form,
      changes: chatListKeys(useCurrentUser()?.id),
      ifFailed: ({ to }) => `Could not save the project “${project?.name ?? to.name}”.`,
      textOf: ({ from, to }) =>
        to.instructions === from.instructions ? undefined : to.instructions,
    },
  );

export const useDeleteProject = (onSaved: () => void) =>
  useSave(({ id }: ChatProject) => remove(projectUrl(id)), {
    changes: chatListKeys(useCurrentUser()?.id),
    // Leave its page at once, or it would show "Project not found" until the chats are loaded.
    waitsForReads: false,
    ifFailed: ({ name }) => `Could not delete the project “${name}”.`,
    onSaved,
  });
