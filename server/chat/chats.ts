/*
 * Stores chats, their messages and their events in separate record lists, each bound to an owner.
 * A new message also updates its chat, whose title, preview and time the lists show; an event
 * leaves the chat alone. Both take their time from `nextStamp`, which keeps the entries of a chat
 * in order even when they are created within one millisecond.
 */
import { randomUUID } from 'node:crypto';
import type { ChatEvent, ChatMessage, ChatSession } from '#/apps/chat/records.ts';
import { chatModels } from '../admin/providers.ts';
import { found, type Services } from '../family.ts';
import type { Store } from '../store.ts';

/**
 * Every lookup goes through the owner's list, so the other functions need no check of their own.
 */
export const chatsOf = (store: Store, owner: string) => store.records<ChatSession>('chats', owner);

/** Oldest first. */
export const messagesOf = (store: Store, owner: string, chatId: string) =>
  store.records<ChatMessage>(`chat-messages/${chatId}`, owner);

export const eventsOf = (store: Store, owner: string, chatId: string) =>
  store.records<ChatEvent>(`chat-events/${chatId}`, owner);

/** The chat, or a 404. */
export const chatOf = (store: Store, owner: string, chatId: string | undefined) =>
  found(chatsOf(store, owner).get(chatId ?? ''), 'Chat');

export const defaultThinking = 'medium';

export function createChat(
  { store, now }: Services,
  owner: string,
  given: Partial<ChatSession> = {},
): ChatSession {
  const moment = given.created_at ?? now().toISOString();
  // The given fields come last and replace the defaults. Without a given time, both stamps are the
  // same moment.
  const chat: ChatSession = {
    id: randomUUID(),
    title: '',
    status: 'done',
    pinned: false,
    unread: false,
    read_only: false,
    project_id: null,
    created_at: moment,
    updated_at: moment,
    model_id: chatModels(store).find((model) => model.default)?.id ?? '',
    thinking: defaultThinking,
    preview: null,
    ...given,
  };
  return chatsOf(store, owner).save(chat.id, chat);
}

/** Changes only the given fields: a chat only moves up in the lists by a message. */
export function changeChat(
  store: Store,
  owner: string,
  chatId: string,
  change: Partial<ChatSession>,
): ChatSession {
  // `chatOf` throws for an unknown id, so this can't create a chat by accident.
  return chatsOf(store, owner).save(chatId, { ...chatOf(store, owner, chatId), ...change });
}

/** Adds a message, and updates the chat's title, preview and position in the lists. */
export function addMessage(
  services: Services,
  owner: string,
  chatId: string,
  given: Pick<ChatMessage, 'role' | 'content'> & Partial<ChatMessage>,
): ChatMessage {
  const { store } = services;
  // Taken before the chat changes, since `nextStamp` builds on the chat's `updated_at`.
  const created_at = given.created_at ?? nextStamp(services, owner, chatId);
  const message: ChatMessage = { id: randomUUID(), ...given, created_at };
  const { title, preview } = chatOf(store, owner, chatId);
  const { role, content, skill, attachments } = message;
  // A message without text is described by its skill, or else by its first file.
  const words = content.trim() || skill?.title || attachments?.files?.[0]?.name || '';
  // Messages of a scheduled run, and those with nothing to show, keep the old preview but still
  // move the chat up.
  const isShown = words !== '' && !attachments?.scheduled_run;
  // An existing title stays. Otherwise the first user message with something to show gives it, so
  // an assistant's opening message leaves it empty.
  changeChat(store, owner, chatId, {
    title: title || (role === 'user' && isShown ? excerpt(words, 60) : ''),
    preview: isShown ? { role, text: excerpt(words, 160) } : preview,
    updated_at: created_at,
  });
  return messagesOf(store, owner, chatId).save(message.id, message);
}

export function addChatEvent(
  services: Services,
  owner: string,
  chatId: string,
  given: Pick<ChatEvent, 'kind' | 'actor' | 'detail'> & Partial<ChatEvent>,
): ChatEvent {
  // A given `created_at` or `id` replaces the generated one.
  const event = { id: randomUUID(), created_at: nextStamp(services, owner, chatId), ...given };
  return eventsOf(services.store, owner, chatId).save(event.id, event);
}

/** The current time, or just after the chat's last entry: the screen sorts by these stamps alone. */
export function nextStamp({ store, now }: Services, owner: string, chatId: string): string {
  // One millisecond after the latest message or event: if the last stamp ends in .500 and the
  // clock says the same, the new one ends in .501. A chat without events adds just 1 ms after
  // 1970, which never wins.
  const earlier = [
    chatOf(store, owner, chatId).updated_at,
    eventsOf(store, owner, chatId).list().at(-1)?.created_at ?? 0,
  ].map((stamp) => new Date(stamp).getTime() + 1);
  return new Date(Math.max(now().getTime(), ...earlier)).toISOString();
}

/** The beginning of a Markdown text as one line of plain text, cut between words. */
export function excerpt(markdown: string, longest: number): string {
  // Code blocks go first, while their backticks can still be recognised. The cut at 2000
  // characters may split a block, so its end also counts as a closing fence. Links keep their
  // words, and line breaks are joined last because the list and heading marks are found by line.
  const line = markdown
    .slice(0, 2000)
    .replace(/```[\s\S]*?(```|$)/g, ' ')
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^\s*(#+|>|[-*]|\d+\.)\s+|[*`]/gm, '')
    .replace(/^\|[-|: ]+$|\|/gm, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  // Drops the last, possibly broken word: "Plan the sea trip" at 10 is cut to "Plan the s" and
  // becomes "Plan the…". A single long word has no space to cut at and is shortened in the middle.
  return line.length <= longest ? line : `${line.slice(0, longest).replace(/\s+\S*$/, '')}…`;
}
