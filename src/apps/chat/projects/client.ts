import { create, createRecord, fieldsAt, recordSender, remove } from '#/api/calls.ts';
import { isSame } from '#/api/isSame.ts';
import type { Edit } from '#/api/merging.ts';
import {
  addingAndSetting,
  attempt,
  type Call,
  drawnAs,
  isSetSince,
  listedIn,
  sender,
} from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { type SavedForm, useSave } from '#/api/useSave.ts';
import { projectsPath, sessions } from '../client.ts';
import { offerUndo, type Undoable } from '../history/client.ts';
import { type ChatProject, type ProjectFields, pickProjectFields } from './records.ts';
import { chatListKeys, projectsQuery } from './useChatProjects.ts';

const projectUrl = (id: string) => serverPath`/api/v1/ai/chat/projects/${id}`;

type ProjectEdit = Edit<Partial<ProjectFields>>;

const changeProject = recordSender(
  'chat/project',
  ({ id }: ProjectEdit & { id: string }) => ({
    read: () => fieldsAt({ read: projectsPath, id }, pickProjectFields),
    put: (data) => ({ url: projectUrl(id), method: 'PUT', data }),
    texts: ['description', 'instructions'],
  }),
  { aboutOf: ({ id }) => projectUrl(id) },
);

const newProject = (data: Partial<ProjectFields>) => ({
  url: projectsPath,
  data,
  changedBy: `PUT ${projectsPath}/{id}`,
});

interface NewPlace extends ReturnType<typeof newProject> {
  /** The chats that move there. */
  chats: readonly string[];
}

/** A project that is made for some chats, in one save: while that waits, nobody knows the project's id. */
const createFor = sender(
  'chat/project-for-chats',
  async ({ chats, ...creation }: NewPlace, memory, once) => {
    const project = await once('project', () => createRecord<ChatProject>(creation, memory));
    const { data } = creation;
    // The form may have been changed after the project was created.
    if (!isSame(pickProjectFields(project), data)) {
      await attempt(memory, { url: projectUrl(project.id), method: 'PUT', data });
    }
    // What was moved elsewhere since goes there straight away: its move would take this one for somebody else's.
    const session_ids = chats.filter(
      (chat) => !isSetSince(memory, [`${sessions}/${chat}/project_id`]),
    );
    if (session_ids.length === 0) return project;
    const move = { session_ids, project_id: project.id };
    const request = { url: `${sessions}/batch`, method: 'POST', data: move } as const;
    const { batch_id } = await attempt<{ batch_id: string }>(memory, request);
    return { ...project, batch_id };
  },
  // In turn with other moves of these chats.
  () => sessions,
);

/** Changes a project, or creates one, for these `chats` if any are given. */
export const useSaveProject = (
  project: ChatProject | undefined,
  form: SavedForm,
  chats?: readonly string[],
) =>
  useSave(
    ({ from, to }: ProjectEdit): Call<ChatProject & Undoable> => {
      if (project) return changeProject({ id: project.id, from, to });
      const creation = newProject(to);
      if (!chats) return listedIn(projectsQuery(), create<ChatProject>(creation));
      const moved = chats.map((chat) => `${sessions}/${chat}/project_id`);
      const call = drawnAs(createFor({ ...creation, chats }), projectsPath, { ...to, chats });
      return listedIn(projectsQuery(), addingAndSetting(call, moved));
    },
    {
      form,
      changes: chatListKeys(useCurrentUser()?.id),
      store: (saved) => offerUndo(saved, { project_id: saved.id }),
      ifFailed: ({ to }) => `Could not save the project “${project?.name ?? to.name}”.`,
      textOf: ({ from, to }) =>
        to.instructions === from.instructions ? undefined : to.instructions,
    },
  );

export const useDeleteProject = () =>
  useSave(({ id }: ChatProject) => remove(projectUrl(id)), {
    // Its chats may have been moved elsewhere before.
    scope: sessions,
    changes: chatListKeys(useCurrentUser()?.id),
    // Leave its page at once, or it would show "Project not found" until the chats are loaded.
    waitsForReads: false,
    ifFailed: ({ name }) => `Could not delete the project “${name}”.`,
  });
