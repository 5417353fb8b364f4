import { type ChatSession, compareTexts } from '#/apps/chat/records.ts';
import type { Store } from '../../store.ts';
import { chatsOf, messagesOf } from '../chats.ts';

/** The chats that contain the text in a message or in their title, latest first. */
export function searchChats(
  store: Store,
  owner: string,
  text: string,
  isAmong: (chat: ChatSession) => boolean,
): ChatSession[] {
  const pattern = new RegExp(text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'i');
  return chatsOf(store, owner)
    .list()
    .filter(isAmong)
    .flatMap((chat) => {
      const messages = messagesOf(store, owner, chat.id).list();
      const content = messages.findLast((message) => pattern.test(message.content))?.content;
      if (content) return { ...chat, match: around(content, content.search(pattern), text.length) };
      return pattern.test(chat.title) ? chat : [];
    })
    .sort((a, b) => compareTexts(b.updated_at, a.updated_at));
}

/** A few words before the match, so that it is visible in a narrow row too, and a line of text after it. */
function around(content: string, at: number, length: number): string {
  const end = at + length;
  let before = content.slice(Math.max(0, at - 24), at);
  let after = content.slice(end, end + 100);
  if (at > 24) before = `…${before.replace(/^\S*\s+/, '')}`;
  if (content.length > end + 100) after = `${after.replace(/\s+\S*$/, '')}…`;
  const plain = (part: string) => part.replace(/[*`]/g, '').replace(/\s+/g, ' ');
  return (plain(before) + content.slice(at, end) + plain(after)).trim();
}
