/*
 * Edits the title, status, pin and project of chats so that each edit can be taken back.
 * changeChats notes the old values of every chat next to a string describing the chat after the
 * edit, and stores them together as one batch. undoChange writes the old values back, provided
 * that string still matches. Both write through apply, which also records renames and moves as
 * chat events, so an undo shows up among those events as well.
 */
import { randomUUID } from 'node:crypto';
import type { ChatSession } from '#/apps/chat/records.ts';
import { found, Refusal, type Services } from '../../family.ts';
import type { Store } from '../../store.ts';
import { addChatEvent, changeChat, chatOf } from '../chats.ts';
import { projectOf, projectsOf } from '../projects/projects.ts';
import { isRunning } from '../runs.ts';

type Changeable = Pick<ChatSession, 'title' | 'status' | 'pinned' | 'project_id'>;
export type Change = { [Field in keyof Changeable]?: Changeable[Field] | undefined };

interface Batch {
  id: string;
  /** `left` is the chat's state right after the change. */
  chats: { id: string; replaced: Changeable; left: string }[];
}

const batchesOf = (store: Store, owner: string) => store.records<Batch>('chat-batches', owner);
const keptBatches = 50;

/** Changes some chats, and returns the id with which that can be undone. */
export function changeChats(services: Services, owner: string, ids: string[], change: Change) {
  const { store } = services;
  const chats = [...new Set(ids)].map((id) => {
    if (change.status === 'settled' && isRunning(store, id)) {
      throw new Refusal(409, 'A chat with an active run cannot be settled.');
    }
    // Must be read before apply runs, since these are the values that an undo restores.
    const replaced = changeableOf(chatOf(store, owner, id));
    return { id, replaced, left: stateOf(apply(services, owner, id, change)) };
  });
  const batches = batchesOf(store, owner);
  // With 53 stored batches the first 3 in list order go; with 50 or fewer the slice is empty. The
  // new batch is saved afterwards, so up to 51 can exist.
  for (const old of batches.list().slice(0, -keptBatches)) batches.remove(old.id);
  const id = randomUUID();
  return batches.save(id, { id, chats }).id;
}

export function undoChange(services: Services, owner: string, batchId: string): void {
  const { store } = services;
  const batches = batchesOf(store, owner);
  for (const { id, replaced, left } of found(batches.get(batchId), 'Change').chats) {
    // A project may have been deleted after the chat was moved out of it, and then there is
    // nothing to move it back to.
    const isHomeless = replaced.project_id && !projectsOf(store, owner).get(replaced.project_id);
    if (isHomeless || stateOf(chatOf(store, owner, id)) !== left) {
      throw new Refusal(409, 'The chat has changed since.');
    }
    apply(services, owner, id, replaced);
  }
  batches.remove(batchId);
}

function apply(services: Services, owner: string, id: string, change: Change): ChatSession {
  const { store } = services;
  const chat = chatOf(store, owner, id);
  // Defaults replace only undefined. A project_id of null passes through and takes the chat out of
  // its project.
  const { title = chat.title, pinned = chat.pinned, project_id = chat.project_id } = change;
  const tell = (kind: string, detail: object) =>
    addChatEvent(services, owner, id, { kind, actor: 'user', detail });
  if (title !== chat.title) tell('renamed', { after: title });
  if (project_id !== chat.project_id) {
    tell('moved', {
      name: project_id === null ? 'Unfiled' : projectOf(store, owner, project_id).name,
    });
  }
  let { status = chat.status } = change;
  // Whether a reopened chat is working depends on its current run.
  if (change.status === 'done' || change.status === 'working') {
    // Undoing an edit to a chat that was working gives done if its run has ended meanwhile.
    status = isRunning(store, id) ? 'working' : 'done';
  }
  return changeChat(store, owner, id, { title, pinned, project_id, status });
}

const changeableOf = ({ title, status, pinned, project_id }: ChatSession): Changeable => ({
  title,
  status,
  pinned,
  project_id,
});

/**
 * Including updated_at makes an undo fail even if the four fields are equal but the stamp differs.
 */
const stateOf = (chat: ChatSession) => JSON.stringify([changeableOf(chat), chat.updated_at]);
