import { readData } from '#/api/appData.ts';
import { type Addition, newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { chatQueryKeys, projectsPath } from '../client.ts';
import type { ChatProject, ProjectFields } from './records.ts';

/** All that the sidebar needs of projects; what saves them is in `client.ts`. */

const projectsKey = (user: string | undefined) => ['chat-projects', user];

export const projectsQuery = () =>
  userQuery(projectsKey, ({ signal }) => readData<ChatProject[]>(projectsPath, signal));

/** For lists: also those that the server has yet to create. Until then, no chat can be moved there. */
export const useListedProjects = () => useAsLeft(projectsQuery(), withNew, projectsPath);

/** As the user has left them. */
export const useChatProjects = () => useAsLeft(projectsQuery(), withCreated, projectsPath);

const withNew = (projects: ChatProject[], { list }: OnTheirWay) =>
  list(projects, { at: projectsPath, made: newProject, inOrder: newLast });

const withCreated = (projects: ChatProject[], onTheirWay: OnTheirWay) =>
  withNew(projects, onTheirWay).filter(({ id }) => !isUnsaved(id));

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
