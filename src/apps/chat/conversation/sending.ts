/*
 * Takes a message to the server and brings its reply back into the conversation's state. A message
 * goes into the outbox first and is forgotten there once it has arrived; if it turns out to be
 * missing, it is given back. While a send is beginning, further messages gather in
 * `conversation.early` and join the waiting line when the reply begins or the attempt ends. At the
 * end, `finish` lets the server's records take over. Several steps check that the user is still
 * the same, because a request can outlast a change of user.
 */
import { ApiError } from '#/api/ApiError.ts';
import { idsIn, newRecord } from '#/api/recognition.ts';
import { attempt, gotNoAnswer } from '#/api/senders.ts';
import { rememberUser } from '#/api/tokens.ts';
import { sendErrorText } from '../chatErrorText.ts';
import { activityRead, bodyOf, chatCreation, chatQueryKeys, listChats } from '../client.ts';
import { forgetReport, type SentMessage } from '../composer/outbox.ts';
import { setChatSessionModel } from '../models/client.ts';
import type { ChatActivity, ChatMessage, ChatSession, ChatToolStep } from '../records.ts';
import { applyStreamEvent, initialLiveReply } from '../reply/segments.ts';
import { type ChatStreamEvent, streamChatReply } from '../reply/stream.ts';
import { bareToolName } from '../reply/tools.ts';
import type { Outgoing } from '../shared/handoff.ts';
import { addWaitingMessage } from '../waiting/client.ts';
import { createLineOperations, whenQueued } from '../waiting/lineOperations.ts';
import { arrivalOf } from './arrival.ts';
import { type Connection, openConnection } from './connection.ts';
import type { Conversation } from './conversation.ts';
import { ownRun } from './shownRun.ts';

export interface SendWatchers {
  onCreated(id: string): void;
  /** The reply is whole, and was not stopped. */
  onReady(id: string): void;
}

/**
 * Sends a message and follows its reply to the end. Resolves to whether the server has the message.
 * If not, the message returns to its box, unless the caller itself `offersAgain` to send it.
 */
export async function sendMessage(
  conversation: Conversation,
  outgoing: Outgoing,
  watchers: SendWatchers,
  offersAgain = false,
): Promise<boolean> {
  const { cache, user, outbox } = conversation;
  const { text: content, files, skill } = outgoing;
  const message = { content, files, skill, startedAt: new Date().toISOString() };
  conversation.update({ own: { message, reply: initialLiveReply }, held: null, failure: null });
  conversation.stopWanted = false;
  // Until `queueEarly` resets this, `queueMessage` just collects its messages in `early`, since
  // the chat may have no id yet.
  conversation.isBeginning = true;
  const isSameUser = rememberUser();
  const connection = openConnection(cache, user);
  conversation.connection = connection;
  const returned = outbox.takeReturned(outgoing, conversation.id);
  // An earlier attempt may have created the chat without an answer. With the ids of the empty
  // chats from before it, `createOnce` looks for that chat before it creates one.
  if (returned?.emptyChats) {
    Object.assign(conversation.creation, { unanswered: true, knownIds: returned.emptyChats });
  }
  const sent = outbox.add(outgoing, conversation.id, storedIn(conversation));
  // `isRecorded` starts as true, so a message that had already arrived or that went to the waiting
  // line is forgotten below. A 'done' event with `recorded: false` keeps it in the outbox.
  const delivery = { connection, hasBegun: false, hasFailed: false, isRecorded: true };
  let isUnsent = false;
  try {
    // It may have arrived the first time, with only the answer lost.
    if (!returned || (await arrivalOf(conversation, returned)) !== 'arrived') {
      await connection.during(deliver(conversation, sent, watchers, delivery));
    }
    if (delivery.isRecorded) outbox.forget(sent.id);
  } catch (failure) {
    // It stays in the outbox until this user is back.
    if (!isSameUser()) return false;
    // If its reply has begun, that is known after the reply.
    const named = { ...sent, chat: conversation.id };
    // A clear 'missing' is needed to call it unsent. In doubt the server is taken to have the
    // message, because sending it again could store it twice.
    isUnsent = !delivery.hasBegun && (await arrivalOf(conversation, named)) === 'missing';
    if (isUnsent && offersAgain) {
      outbox.forget(sent.id);
    } else {
      const kind = isUnsent ? 'unsent' : delivery.hasFailed ? 'unanswered' : 'lost';
      conversation.update({ failure: { kind, message: sendErrorText(failure) } });
      const retry = () => sendMessage(conversation, sent, watchers);
      if (isUnsent) {
        // These were to follow a message that has now failed, so they come back with it. Taking
        // them out of `early` keeps `queueEarly` from queueing them below.
        for (const early of conversation.early.splice(0)) {
          outbox.underWay.delete(early.sent.id);
          outbox.change(early.sent.id, { state: 'unsent' });
        }
        outbox.giveBack(cache, sent.id, failure, retry);
      }
    }
  } finally {
    connection.close();
    outbox.underWay.delete(sent.id);
    if (isSameUser()) {
      // Needed for an attempt that ends without an event, as when the message had already arrived;
      // otherwise the early messages would stay in `early`.
      queueEarly(conversation);
      finish(conversation, !isUnsent, delivery.hasBegun);
    } else {
      for (const early of conversation.early) outbox.underWay.delete(early.sent.id);
    }
  }
  return !isUnsent;
}

/** Queues a message behind the last one, even if that is still being sent, or the user leaves the chat meanwhile. */
export function queueMessage(conversation: Conversation, outgoing: Outgoing, steer: boolean): void {
  const { outbox, early, id, isBeginning } = conversation;
  conversation.update({ failure: null });
  const message = { ...outbox.takeReturned(outgoing, id), ...outgoing };
  early.push({ sent: outbox.add(message, id, storedIn(conversation), true), steer });
  if (!isBeginning) queueEarly(conversation);
}

/**
 * A chat that doesn't exist yet has no messages, hence the empty list; `undefined` means that the
 * messages of an existing chat aren't in the cache.
 */
const storedIn = ({ cache, user, id }: Conversation) =>
  id === null ? [] : cache.getQueryData<ChatMessage[]>(chatQueryKeys.messages(user, id));

function queueEarly(conversation: Conversation): void {
  conversation.isBeginning = false;
  // Not awaited: each takes its turn at once, before anything that is sent from now on.
  for (const { sent, steer } of conversation.early.splice(0)) void queue(conversation, sent, steer);
}

const noBox = { read: () => '', restore: () => {} };

/**
 * The chat's id is read before the first await, so the message stays with that chat even if the
 * conversation changes meanwhile.
 */
async function queue(conversation: Conversation, sent: SentMessage, steer: boolean): Promise<void> {
  const { cache, user, id: chat, outbox } = conversation;
  const { id } = sent;
  const { operations } = createLineOperations({ cache, user, chat, drafts: noBox });
  outbox.underWay.add(id);
  outbox.change(id, { state: 'sent' });
  const hasArrived = await operations.send(bodyOf(sent), steer, (queued) => {
    // Keeps the first value on `sent` and in the outbox, so that a retry with the same `sent` gets
    // that one and not a newer one.
    sent.queuedBefore ??= queued;
    outbox.change(id, { queuedBefore: sent.queuedBefore });
    return sent.queuedBefore;
  });
  outbox.underWay.delete(id);
  if (hasArrived) return outbox.forget(id);
  await outbox.giveBack(cache, id, null, () => queue(conversation, sent, steer));
}

/**
 * What `deliver` has learned so far. It is changed in place, so that `sendMessage` can still read
 * it after a throw.
 */
interface Delivery {
  connection: Connection;
  hasBegun: boolean;
  hasFailed: boolean;
  isRecorded: boolean;
}

/** Creates the message's chat if there is none, and receives its reply. */
async function deliver(
  conversation: Conversation,
  sent: SentMessage,
  watchers: SendWatchers,
  delivery: Delivery,
): Promise<void> {
  const { user } = conversation;
  const { connection } = delivery;
  const { signal } = connection;
  const isSameUser = rememberUser();
  const id = conversation.id ?? (await createChat(conversation, sent, watchers, signal));
  if (sent.model) {
    putFirst(conversation, await setChatSessionModel(id, sent.model));
    // If the message is returned from here on, its chat already has the model.
    conversation.outbox.change(sent.id, { model: null });
  }
  await whenQueued(user, id);
  connection.follow(id);
  const hearNext = (event: ChatStreamEvent) => {
    // Checked before anything is changed, so that a stream that outlasts its user leaves the
    // conversation alone.
    if (!isSameUser()) throw new DOMException('The user has changed.', 'AbortError');
    connection.heard();
    // "Stop" may have been pressed when there was nothing to stop yet.
    if (!delivery.hasBegun && conversation.stopWanted && event.name !== 'done') conversation.stop();
    if (!delivery.hasBegun) forgetReport(conversation.cache, sent.id);
    delivery.hasBegun = true;
    if (conversation.isBeginning) queueEarly(conversation);
    if (event.name === 'error') delivery.hasFailed = true;
    if (event.name === 'done') delivery.isRecorded = event.data.recorded;
    hear(conversation, event, () => watchers.onReady(id));
  };
  try {
    await streamChatReply(user, id, bodyOf(sent), hearNext, signal);
  } catch (failure) {
    // Once an event has come, the server has the message, and adding it to the waiting line would
    // send it twice.
    if (delivery.hasBegun || !isHeldByAnotherRun(failure)) throw failure;
    await addWaitingMessage(user, id, bodyOf(sent));
  }
}

/**
 * 'This chat is read-only.' is final, while any other 409 is taken to mean a busy chat, where the
 * message can wait.
 */
const isHeldByAnotherRun = (failure: unknown) =>
  failure instanceof ApiError && failure.status === 409 && !failure.detail?.includes('read-only');

async function createChat(
  conversation: Conversation,
  sent: SentMessage,
  { onCreated }: SendWatchers,
  signal: AbortSignal,
): Promise<string> {
  const { cache, user, outbox } = conversation;
  const chat = await createOnce(conversation, sent, signal);
  cache.setQueryData(chatQueryKeys.messages(user, chat.id), []);
  putFirst(conversation, chat);
  conversation.named(chat.id);
  // The early messages were added while the chat had no id, so they get it along with the first.
  for (const one of [sent.id, ...conversation.early.map(({ sent }) => sent.id)]) {
    outbox.change(one, { chat: chat.id });
  }
  onCreated(chat.id);
  return chat.id;
}

/** After an attempt without an answer, the chat may be there: a new one without messages. */
async function createOnce(
  { cache, user, creation, outbox }: Conversation,
  { id, projectId: project_id }: SentMessage,
  signal: AbortSignal,
): Promise<ChatSession> {
  const emptyIn = (chats: ChatSession[]) => chats.filter(({ preview }) => !preview);
  const find = async () => {
    const empty = emptyIn(await listChats(user, signal));
    return newRecord(empty, { project_id }, creation.knownIds ?? []) as ChatSession | undefined;
  };
  const made = creation.unanswered ? await find() : undefined;
  if (made) return made;
  const listed = cache.getQueryData<ChatSession[]>(chatQueryKeys.conversations(user));
  // `??=` keeps the list from before the first attempt. Taken again after a lost answer, it would
  // include the new chat and hide it: with A known, a later listing of A and B shows B as the new
  // one.
  creation.knownIds ??= idsIn(emptyIn(listed ?? (await listChats(user, signal))));
  // Saved before the request, so that it is still known if the message is sent again from the
  // outbox.
  outbox.change(id, { emptyChats: creation.knownIds });
  try {
    return await attempt(creation, { ...chatCreation(user, project_id), signal }, true);
  } catch (failure) {
    // Searches just when there was no answer, since a refusal settles the matter. If the search
    // fails too, the first failure is the one that is thrown.
    const found = gotNoAnswer(failure) && (await find().catch(() => undefined));
    if (found) return found;
    throw failure;
  }
}

const putFirst = ({ cache, user }: Conversation, chat: ChatSession) =>
  cache.setQueryData<ChatSession[]>(chatQueryKeys.conversations(user), (chats = []) => [
    chat,
    ...chats.filter(({ id }) => id !== chat.id),
  ]);

function hear(conversation: Conversation, event: ChatStreamEvent, onReady: () => void): void {
  if (event.name === 'error') return;
  if (event.name === 'done') {
    const { synced, recorded, stopped } = event.data;
    if (!stopped) onReady();
    // With `recorded` true and `synced` false, a reply that ran to its end reports the backup and
    // a stopped one reports nothing. With `recorded` false, the history is named whatever `synced`
    // says.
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

/** Lets the server's records decide about the conversation again. */
async function finish(conversation: Conversation, isStored: boolean, hasBegun: boolean) {
  const { cache, user, id } = conversation;
  const read = activityRead(user, id);
  // The last poll may still report the reply as running; after a lost stream it may really be.
  if (isStored) {
    // Without this, the fetch could join a poll already under way, whose answer may date from
    // before the end.
    await cache.cancelQueries(read);
    await cache.fetchQuery({ ...read, staleTime: 0, retry: false }).catch(() => {
      // If the server can't be asked, the cached activity is set to not running; if none is
      // cached, none is added.
      cache.setQueryData<ChatActivity>(
        read.queryKey,
        (last) => last && { ...last, running: false },
      );
    });
  }
  const { own } = conversation.state;
  // A reply that has begun moves to `held`, so that it can stay on show while the stored messages
  // are read.
  conversation.update({ own: null, held: own && hasBegun ? ownRun(own.message, own.reply) : null });
  if (hasBegun) return conversation.settle();
  conversation.markStale(['waiting', 'messages', 'activity', 'followUp', 'runs', 'conversations']);
}
