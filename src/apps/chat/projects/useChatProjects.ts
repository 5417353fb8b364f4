import { useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { readData } from '#/api/appData.ts';
import { type Addition, newLast, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { chatQueryKeys } from '../client.ts';
import type { ChatProject, ProjectFields } from './records.ts';

/** All that the sidebar needs of projects; what saves them is in `client.ts`. */

export const projectsPath = '/api/v1/ai/chat/projects';
const projectsKey = (user: string | undefined) => ['chat-projects', user];

export const projectsQuery = () =>
  userQuery(projectsKey, ({ signal }) => readData<ChatProject[]>(projectsPath, signal));

/** As the user has left them. */
export const useChatProjects = () =>
  useQuery({
    ...projectsQuery(),
    select: useOnTheirWay(projectsPath).everywhere<ChatProject[]>,
  });

/** For lists: also those that the server has yet to create. Until then, no chat can be moved there. */
export function useListedProjects() {
  const { list } = useOnTheirWay(projectsPath);
  const select = useCallback(
    (projects: ChatProject[]) =>
      list<ChatProject, ProjectFields>(projects, {
        at: projectsPath,
        made: newProject,
        inOrder: newLast,
      }),
    [list],
  );
  return useQuery({ ...projectsQuery(), select });
}

const newProject = ({ id, values, pressedAt }: Addition<ProjectFields>): ChatProject => ({
  ...values,
  id,
  updated_at: new Date(pressedAt).toISOString(),
});

/** The queries to refetch after a chat or a project has changed. */
export const chatListKeys = (user: string | undefined) => [
  chatQueryKeys.conversations(user),
  projectsKey(user),
  chatQueryKeys.searches(user),
  ['chat-events', user],
];
