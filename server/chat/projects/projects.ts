/*
 * Stores each owner's projects and keeps chats consistent with them: a chat refers to its project
 * by project_id, so deleting a project also clears that reference.
 */
import { randomUUID } from 'node:crypto';
import type { ChatProject, ProjectFields } from '#/apps/chat/projects/records.ts';
import { found, type Services } from '../../family.ts';
import type { Store } from '../../store.ts';
import { changeChat, chatsOf } from '../chats.ts';

export const projectsOf = (store: Store, owner: string) =>
  store.records<ChatProject>('chat-projects', owner);

/** The project, or a 404. */
export const projectOf = (store: Store, owner: string, id: string) =>
  found(projectsOf(store, owner).get(id), 'Project');

/**
 * Creates a project if no id is passed, and otherwise saves under the given id.
 */
export function saveProject(
  { store, now }: Services,
  owner: string,
  fields: ProjectFields,
  id: string = randomUUID(),
): ChatProject {
  // The id and the stamp come after the spread, so they win over fields of the same name.
  return projectsOf(store, owner).save(id, { ...fields, id, updated_at: now().toISOString() });
}

/** Its chats are kept, without a project. */
export function deleteProject(store: Store, owner: string, id: string): void {
  projectsOf(store, owner).remove(id);
  for (const chat of chatsOf(store, owner).list()) {
    if (chat.project_id === id) changeChat(store, owner, chat.id, { project_id: null });
  }
}
