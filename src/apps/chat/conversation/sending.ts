import { ApiError } from '#/api/ApiError.ts';
import type { ModelChoice } from '#/api/chatModels.ts';
import { rememberUser } from '#/api/tokens.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { sendErrorText } from '../chatErrorText.ts';
import {
  activityRead,
  chatQueryKeys,
  createChatSession,
  getChatMessages,
  type MessageBody,
} from '../client.ts';
import { setChatSessionModel } from '../models/client.ts';
import type { ChatActivity, ChatMessage, ChatSession, ChatToolStep } from '../records.ts';
import { applyStreamEvent, initialLiveReply } from '../reply/segments.ts';
import { type ChatStreamEvent, streamChatReply } from '../reply/stream.ts';
import { bareToolName } from '../reply/tools.ts';
import type { SendResult } from '../sessionController.ts';
import type { PickedSkill } from '../shared/handoff.ts';
import { addWaitingMessage } from '../waiting/client.ts';
import type { Conversation } from './conversation.ts';
import { ownRun } from './shownRun.ts';

export interface Outgoing {
  text: string;
  files: ChatFile[];
  skill: PickedSkill | null;
  /** For a chat that does not exist yet. */
  model?: ModelChoice | null | undefined;
  projectId?: string | null | undefined;
}

export interface SendWatchers {
  onCreated(id: string): void;
  /** The reply is whole, and was not stopped. */
  onReady(id: string): void;
}

/** Sends a message, making its chat first where there is none, and follows the reply to its end. */
export async function sendMessage(
  conversation: Conversation,
  outgoing: Outgoing,
  watchers: SendWatchers,
): Promise<SendResult> {
  const { text, files, skill } = outgoing;
  const body = { content: text, file_ids: files.map(({ id }) => id), skill: skill?.name };
  const startedAt = new Date().toISOString();
  const message = { content: text, files, skill, startedAt };
  conversation.update({ own: { message, reply: initialLiveReply }, held: null, failure: null });
  const isSameUser = rememberUser();
  let hasBegun = false;
  let hasFailed = false;
  let isStored = true;
  conversation.stopWanted = false;
  try {
    const id = conversation.id ?? (await createChat(conversation, outgoing, watchers));
    await streamChatReply(conversation.user, id, body, (event) => {
      if (!isSameUser()) throw new DOMException('The user has changed.', 'AbortError');
      // Pressed earlier, "Stop" may have found nothing to stop.
      if (!hasBegun && conversation.stopWanted && event.name !== 'done') conversation.stop();
      hasBegun = true;
      hasFailed = event.name === 'error';
      hear(conversation, event, () => watchers.onReady(id));
    }).catch((failure) => {
      if (hasBegun || !isHeldByAnotherRun(failure)) throw failure;
      return addWaitingMessage(conversation.user, id, body);
    });
    return { sent: true };
  } catch (failure) {
    if (!isSameUser()) return { sent: false, restoreDraft: false, conversationId: conversation.id };
    isStored = hasBegun || (await wasStored(conversation, body));
    const kind = hasFailed ? 'unanswered' : isStored ? 'lost' : 'unsent';
    conversation.update({ failure: { kind, message: sendErrorText(failure) } });
    return { sent: false, restoreDraft: !isStored, conversationId: conversation.id };
  } finally {
    if (isSameUser()) finish(conversation, isStored, hasBegun);
  }
}

const isHeldByAnotherRun = (failure: unknown) =>
  failure instanceof ApiError && failure.status === 409 && !failure.detail?.includes('read-only');

async function createChat(
  conversation: Conversation,
  { model, projectId }: Outgoing,
  { onCreated }: SendWatchers,
): Promise<string> {
  const { cache, user } = conversation;
  const listKey = chatQueryKeys.conversations(user);
  const putFirst = (chat: ChatSession) =>
    cache.setQueryData<ChatSession[]>(listKey, (chats = []) => [
      chat,
      ...chats.filter(({ id }) => id !== chat.id),
    ]);

  const chat = await createChatSession(user, projectId);
  cache.setQueryData(chatQueryKeys.messages(user, chat.id), []);
  putFirst(chat);
  conversation.named(chat.id);
  onCreated(chat.id);
  if (model) putFirst(await setChatSessionModel(chat.id, model));
  return chat.id;
}

function hear(conversation: Conversation, event: ChatStreamEvent, onReady: () => void): void {
  if (event.name === 'error') return;
  if (event.name === 'done') {
    const { synced, recorded, stopped } = event.data;
    if (!stopped) onReady();
    if (recorded && (synced || stopped)) return;
    const what = recorded ? 'the workspace backup' : 'saving the chat history';
    conversation.update({
      failure: { kind: 'backup', message: `Your reply is ready, but ${what} failed.` },
    });
    return;
  }
  if (event.name === 'tool_end') markChanged(conversation, event.data);
  const { own } = conversation.state;
  conversation.updateByFrame({
    own: own && { ...own, reply: applyStreamEvent(own.reply, event, Date.now()) },
  });
}

function markChanged(conversation: Conversation, step: ChatToolStep): void {
  if (/^(save|manage)_chat_followup$/.test(bareToolName(step.name))) {
    conversation.markStale(['followUp', 'runs']);
  }
  conversation.noteChanges([step]);
}

/** Whether a message whose request failed has reached the server all the same. */
async function wasStored({ cache, user, id }: Conversation, sent: MessageBody): Promise<boolean> {
  if (!id) return false;
  const key = chatQueryKeys.messages(user, id);
  const before = cache.getQueryData<ChatMessage[]>(key)?.at(-1);
  const messages = await getChatMessages(user, id).catch(() => undefined);
  cache.setQueryData(key, messages);
  const last = messages?.at(-1);
  const fileIds = last?.attachments?.files?.map((file) => file.id) ?? [];
  return (
    last?.role === 'user' &&
    last.id !== before?.id &&
    last.content === sent.content &&
    last.skill?.name === sent.skill &&
    sent.file_ids.every((fileId) => fileIds.includes(fileId))
  );
}

/** Hands the conversation back to what the server says. */
async function finish(conversation: Conversation, isStored: boolean, hasBegun: boolean) {
  const { cache, user, id } = conversation;
  const read = activityRead(user, id);
  // What was last polled may still call the reply running; after a lost stream it may really be.
  if (isStored) {
    await cache.cancelQueries(read);
    await cache.fetchQuery({ ...read, staleTime: 0, retry: false }).catch(() => {
      cache.setQueryData<ChatActivity>(
        read.queryKey,
        (last) => last && { ...last, running: false },
      );
    });
  }
  const { own } = conversation.state;
  conversation.update({ own: null, held: own && hasBegun ? ownRun(own.message, own.reply) : null });
  if (hasBegun) return conversation.settle();
  conversation.markStale(['waiting', 'messages', 'activity', 'followUp', 'runs', 'conversations']);
}
