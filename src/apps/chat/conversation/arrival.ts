import { activityRead, bodyOf, chatQueryKeys, getChatMessages } from '../client.ts';
import type { SentMessage } from '../composer/outbox.ts';
import type { ChatMessage } from '../records.ts';
import { listWaitingMessages } from '../waiting/client.ts';
import { isQueuedAs } from '../waiting/records.ts';
import type { Conversation } from './conversation.ts';

/**
 * The state of a message that the server didn't confirm. It is "open" while a reply is running, since the server may
 * store the two together, and "missing" too if nothing tells.
 */
export async function arrivalOf(
  { cache, user }: Conversation,
  sent: SentMessage,
): Promise<'arrived' | 'open' | 'missing'> {
  const { chat } = sent;
  if (chat === null) return 'missing';
  const signal = AbortSignal.timeout(10_000);
  const activity = { ...activityRead(user, chat), staleTime: 0, retry: false };
  try {
    // In the order in which a message passes through them.
    const line = await listWaitingMessages(user, chat, signal);
    if (line.some((queued) => isQueuedAs(queued, bodyOf(sent)))) return 'arrived';
    const { running } = await cache.fetchQuery(activity);
    const messages = await getChatMessages(user, chat, signal);
    cache.setQueryData(chatQueryKeys.messages(user, chat), messages);
    if (isStored(sent, messages)) return 'arrived';
    return running ? 'open' : 'missing';
  } catch {
    // A page that is being left, which ends its requests itself, is gone by then: the next one looks.
    await new Promise((goOn) => setTimeout(goOn, 300));
    return 'missing';
  }
}

/**
 * Settles the messages of a chat that were sent but never confirmed: by this page, by one that has
 * been closed, or before a forced sign-out. That one is missing is known only when no reply is running.
 */
export async function reviewOutbox(conversation: Conversation, isQuiet: boolean): Promise<void> {
  const { cache, user, id, outbox } = conversation;
  const stored = cache.getQueryData<ChatMessage[]>(chatQueryKeys.messages(user, id)) ?? [];
  for (const sent of outbox.messages()) {
    if (sent.chat !== id || outbox.underWay.has(sent.id)) continue;
    // Another call may have dealt with it meanwhile.
    if (!outbox.messages().includes(sent)) continue;
    if (isStored(sent, stored)) {
      if (sent.state === 'sent') outbox.forget(sent.id);
      if (sent.state !== 'returned') continue;
      outbox.change(sent.id, { state: 'arrived' });
      conversation.update({ failure: null });
    } else if (isQuiet && sent.state === 'sent') {
      outbox.underWay.add(sent.id);
      const arrival = await arrivalOf(conversation, sent);
      outbox.underWay.delete(sent.id);
      if (arrival === 'arrived') outbox.forget(sent.id);
      if (arrival === 'arrived' || arrival === 'open') continue;
      outbox.change(sent.id, { state: 'unsent' });
      const { failure } = conversation.state;
      if (failure && failure.kind !== 'backup') {
        conversation.update({ failure: { ...failure, kind: 'unsent' } });
      }
    }
  }
}

/** How far the clocks of this device and the server may differ, in milliseconds. */
const clockGap = 60_000;

/** Whether a message is among those stored since it was sent: an earlier one may have the same text. */
function isStored(sent: SentMessage, stored: readonly ChatMessage[]) {
  const { after, since, text, files, skill } = sent;
  const earliest = since ? Date.parse(since) - clockGap : 0;
  return stored
    .slice(stored.findIndex(({ id }) => id === after) + 1)
    .some(
      ({ role, content, created_at, skill: picked, attachments }) =>
        role === 'user' &&
        Date.parse(created_at) >= earliest &&
        content.trim() === text.trim() &&
        (picked?.name ?? null) === (skill?.name ?? null) &&
        files.every(({ id }) => attachments?.files?.some((file) => file.id === id)),
    );
}
