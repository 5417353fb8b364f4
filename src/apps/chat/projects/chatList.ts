/*
 * Defines the filters of a chat list and sorts chats into labeled groups, as pure functions over
 * chats that are already loaded.
 */
import type { ChatGroup } from '../history/records.ts';
import { type ChatSession, type ChatStatus, isOpenChat } from '../records.ts';

/**
 * The order here is the order of the filter buttons, and the filter type is derived from it.
 */
export const chatListFilters = ['open', 'waiting', 'settled', 'archived'] as const;
export type ChatListFilter = (typeof chatListFilters)[number];

export const filterLabels = {
  open: 'Open',
  waiting: 'Waiting',
  settled: 'Settled',
  archived: 'Archived',
};

export const emptyFilterTexts = {
  open: 'No open chats. Everything is settled.',
  waiting: 'Nothing is waiting on you.',
  settled: 'No settled chats.',
  archived: 'No archived chats.',
};

/**
 * "open" is a rule about the chat, while the other filters are statuses compared directly.
 */
export function matchesChatFilter(chat: ChatSession, filter: ChatListFilter): boolean {
  return filter === 'open' ? isOpenChat(chat) : chat.status === filter;
}

/**
 * The order of the keys sets the order of the groups in groupChats.
 */
const statusLabels: Record<ChatStatus, string> = {
  working: 'Running',
  waiting: 'Waiting on you',
  done: 'Done',
  settled: 'Settled',
  archived: 'Archived',
};

/** Pinned chats first, whatever their status. */
export const groupOfChat = ({ pinned, status }: ChatSession): string =>
  pinned ? 'Pinned' : (statusLabels[status] ?? statusLabels.done);

/**
 * Empty groups are dropped. A chat also disappears if groupOf returns a label that is neither
 * "Pinned" nor one of statusLabels.
 */
export function groupChats(
  chats: readonly ChatSession[],
  groupOf: (chat: ChatSession) => string,
): ChatGroup[] {
  return ['Pinned', ...Object.values(statusLabels)]
    .map((label) => ({ label, chats: chats.filter((chat) => groupOf(chat) === label) }))
    .filter((group) => group.chats.length > 0);
}

/** The chats found by a search, in the order of the results, each with the words around its match. */
export function foundAmong(chats: readonly ChatSession[], found: readonly ChatSession[]) {
  const matches = new Map(found.map(({ id, match }) => [id, match]));
  return chats
    .filter(({ id }) => matches.has(id))
    .map((chat): ChatSession => ({ ...chat, match: matches.get(chat.id) ?? '' }));
}
