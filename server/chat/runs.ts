/*
 * Stores a user's message, plays the scripted reply to it in the background and saves what that
 * reply wrote. startRun and resumeRuns both go through answer, which registers a Reply for the
 * chat, plays it, stores it with storeReply and then lets advanceLine start the next queued
 * message, which leads back to startRun. Whether a chat is busy is decided by the replies held in
 * memory per store, while the stored status 'working' is what resumeRuns goes by after a restart.
 */
import { randomUUID } from 'node:crypto';
import type { ChatActivity, ChatMessage, FollowUpRun } from '#/apps/chat/records.ts';
import { chatModels } from '../admin/providers.ts';
import { Refusal, type Services } from '../family.ts';
import type { Store } from '../store.ts';
import { addMessage, changeChat, chatOf, chatsOf, messagesOf } from './chats.ts';
import { addQuestion, type Question } from './question.ts';
import { idle, Reply, type Written } from './reply.ts';
import type { Asked, Reader, Script } from './script.ts';
import { movesFor, scriptNote } from './scripts/all.ts';

export interface RunRequest extends Pick<Question, 'content'>, Partial<Omit<Question, 'content'>> {
  scheduled_run?: FollowUpRun;
  reader?: Reader;
  /** Used instead of the script that fits the text. */
  script?: Pick<Script, 'reply'>;
  /** Called in the same turn of the store that saves the reply. */
  onEnd?(end: { text: string; stopped: boolean; failed: boolean }): void;
}

/** Stores the message and replies to it. The reply continues whether or not a client is connected. */
export function startRun(services: Services, owner: string, chatId: string, request: RunRequest) {
  // Refused before anything is stored, so a rejected request leaves no message behind. The test
  // looks at the reply in memory, not at the stored status.
  if (isRunning(services.store, chatId)) throw new Refusal(409, 'This chat has an active run.');
  const { content, files = [], skill = null, scheduled_run } = request;
  const message = scheduled_run
    ? addMessage(services, owner, chatId, { role: 'user', content, attachments: { scheduled_run } })
    : addQuestion(services, owner, chatId, { content, files, skill });
  // Has to be stored before the reply ends: storeReply turns only a chat that is still 'working'
  // into 'done' or 'waiting'.
  changeChat(services.store, owner, chatId, { status: 'working' });
  return { message, reply: answer(services, owner, chatId, message, request) };
}

export const runningReply = (store: Store, chatId: string): Reply | undefined => {
  const reply = repliesOf(store).get(chatId);
  // The map keeps finished replies too, so finding one is not enough.
  return reply?.activity.running ? reply : undefined;
};

export const isRunning = (store: Store, chatId: string) => Boolean(runningReply(store, chatId));

export const activityOf = (store: Store, chatId: string): ChatActivity =>
  repliesOf(store).get(chatId)?.activity ?? idle;

/** Restarts replies that were interrupted when the server stopped. */
export function resumeRuns(services: Services, owner: string): void {
  const { store } = services;
  for (const { id, status } of chatsOf(store, owner).list()) {
    // The second test lets this be called repeatedly: a chat whose reply already plays in this
    // process gets no second one.
    if (status !== 'working' || isRunning(store, id)) continue;
    const last = messagesOf(store, owner, id).list().at(-1);
    // The reply starts from its beginning, as entries are stored only at the end. Script, reader
    // and onEnd of the first request are gone, so the text selects the script.
    if (last?.role === 'user') answer(services, owner, id, last, {});
  }
}

/** A queued message. While it is being edited, the queue is on hold. */
export interface Waiting extends Question {
  id: string;
  locked: boolean;
}

export const waitingOf = (store: Store, owner: string, chatId: string) =>
  store.records<Waiting>(`chat-waiting/${chatId}`, owner);

export function addWaiting(store: Store, owner: string, chatId: string, question: Question) {
  const id = randomUUID();
  return waitingOf(store, owner, chatId).save(id, { ...question, id, locked: false });
}

/** Replies to the first queued message, if no reply is running in the chat. */
export function advanceLine(services: Services, owner: string, chatId: string): void {
  const line = waitingOf(services.store, owner, chatId);
  const [first] = line.list();
  // Only the first message counts. If it is locked, an unlocked second one waits as well.
  if (!first || first.locked || isRunning(services.store, chatId)) return;
  // Removed before the run starts, so that the same message cannot be taken again when that run
  // ends.
  line.remove(first.id);
  startRun(services, owner, chatId, first);
}

function answer(
  services: Services,
  owner: string,
  chatId: string,
  message: ChatMessage,
  { script, onEnd, reader }: Pick<RunRequest, 'script' | 'onEnd' | 'reader'>,
): Reply {
  const { store } = services;
  // Text, files and skill come from the stored message, not from the request, so a resumed run
  // works with the same values as a new one.
  const asked: Asked = {
    ...{ services, owner, chatId, reader },
    text: message.content,
    files: message.attachments?.files ?? [],
    skill: message.skill?.name ?? null,
  };
  const reply = new Reply(asked, message);
  repliesOf(store).set(chatId, reply);

  // If the message is gone, this returns early: nothing is stored, onEnd is not called and the
  // queue stays as it is.
  const run = async () => {
    // The request that contained the message may still be rolled back.
    if (!(await store.inTurn(() => messagesOf(store, owner, chatId).get(message.id)))) return;
    // An error of the script becomes a value here, so that the entries written before it are still
    // stored below.
    const failure = await reply.play(movesFor(asked, script)).catch((error: unknown) => error);
    if (failure) console.error(failure);
    const { stopped } = reply.activity;
    await store.inTurn(() => {
      const text = storeReply(asked, reply);
      // Must come before advanceLine, which does nothing while the chat has a running reply.
      reply.activity.running = false;
      onEnd?.({ text, stopped, failed: Boolean(failure) });
      if (!stopped) advanceLine(services, owner, chatId);
    });
    // Told after the turn, so a client that loads the chat on this signal finds the stored reply.
    if (failure) reply.tell('error', { message: 'The script failed.' });
    else reply.tell('done', { synced: true, recorded: true, stopped });
  };
  run()
    .catch((error) => {
      console.error(error);
      reply.tell('error', { message: 'The reply could not be stored.' });
    })
    .finally(() => {
      // Also covers the early return and a failed save, which would otherwise leave the chat
      // blocked for new runs.
      reply.activity.running = false;
      reply.listeners.clear();
    });
  return reply;
}

/** Returns the text of the last message. */
function storeReply({ services, owner, chatId }: Asked, reply: Reply): string {
  const { store } = services;
  let text = '';
  for (const entry of reply.entries) {
    // Entries without activity are questions that belong between the answers; storing them in
    // sequence keeps that order.
    if (!('activity' in entry)) addQuestion(services, owner, chatId, entry);
    else if (entry.content || entry.reasoning || entry.activity.length > 0) {
      addAnswer(services, owner, chatId, entry);
      // Without the note, a text such as “Shall I?” still ends with its question mark for the test
      // below. An entry that holds only the note keeps the earlier text.
      text = entry.content.replace(scriptNote, '').trim() || text;
    }
  }
  // Questions the reply did not get to join the queue before advanceLine looks at it.
  for (const question of reply.unread) addWaiting(store, owner, chatId, question);
  const { status } = chatOf(store, owner, chatId);
  const asks = !reply.activity.stopped && text.endsWith('?');
  changeChat(store, owner, chatId, {
    // A chat that was settled in the meantime stays settled.
    status: status === 'working' ? (asks ? 'waiting' : 'done') : status,
    unread: !reply.activity.stopped,
  });
  return text;
}

/** Stores a message of the assistant, written by the chat's model. */
export function addAnswer(
  services: Services,
  owner: string,
  chatId: string,
  { content = '', reasoning = '', activity = [], skills_loaded = [] }: Partial<Written>,
  created_at?: string,
): ChatMessage {
  const { model_id } = chatOf(services.store, owner, chatId);
  const offered = chatModels(services.store).filter(({ enabled }) => enabled);
  // A chat whose model is no longer enabled gets the enabled default; if there is none, the model
  // fields stay undefined.
  const model = offered.find(({ id }) => id === model_id) ?? offered.find((one) => one.default);
  const items = activity.flatMap(({ item }) => item ?? []);
  return addMessage(services, owner, chatId, {
    role: 'assistant',
    content: content.trim(),
    created_at,
    attachments: { reasoning: reasoning.trim(), activity, items },
    skills_loaded,
    model_id: model?.id,
    model_label: model?.label,
    model_provider: model?.provider,
  });
}

/** The current or last reply of each chat. */
const replies = new WeakMap<Store, Map<string, Reply>>();

function repliesOf(store: Store): Map<string, Reply> {
  const known = replies.get(store) ?? new Map();
  replies.set(store, known);
  return known;
}
