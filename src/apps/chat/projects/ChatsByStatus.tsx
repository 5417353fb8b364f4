/*
 * Draws chats in sections by status, with more rows as the list grows. The chats are grouped
 * first, and the groups are then cut to the number of rows shown so far.
 */
import { useAtRestOnPage } from '#/ui/page/rest.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import type { ChatSession } from '../records.ts';
import styles from './ChatListPage.module.css';
import { ChatListRow } from './ChatListRow.tsx';
import { groupChats, groupOfChat } from './chatList.ts';
import type { ChatSelection } from './useChatSelection.ts';

interface ChatsByStatusProps {
  chats: ChatSession[];
  query: string;
  /**
   * Only part of the growing list's key here; the chats are not filtered by it.
   */
  filter: string;
  selection: ChatSelection;
}

export function ChatsByStatus({ chats, query, filter, selection }: ChatsByStatusProps) {
  // A chat that was just pinned or settled stays in its place, and so do the others.
  const places = useAtRestOnPage(new Map(chats.map((chat) => [chat.id, groupOfChat(chat)])));
  // A chat without a remembered place goes by its current status.
  const groups = groupChats(chats, (chat) => places.get(chat.id) ?? groupOfChat(chat));
  const { shown, end } = useGrowingList(chats.length, { of: `${filter} ${query}`, step: 10 });
  const { selected, isModeOn, toggle } = selection;
  let left = shown;
  const drawn = groups.flatMap((group) => {
    // `left` is shared by all groups in order. With 10 to show and groups of 6, 7 and 3, the first
    // gives 6 rows, the second 4 and the third none.
    const rows = group.chats.slice(0, left);
    left -= rows.length;
    // `flatMap` drops the empty array, so a group without rows has no heading. The others keep
    // their full `chats`, so the heading above those 4 rows still says 7.
    return rows.length ? { ...group, rows } : [];
  });

  return (
    <>
      {query && (
        <p role="status" className={styles.matches}>
          {chats.length === 1 ? '1 chat matches' : `${chats.length} chats match`} across every
          status
        </p>
      )}
      {drawn.map((group) => (
        <section key={group.label} aria-label={group.label}>
          <h2 className={styles.group}>
            {group.label} <span>{group.chats.length}</span>
          </h2>
          {group.rows.map((chat) => (
            <ChatListRow
              key={chat.id}
              chat={chat}
              query={query}
              selected={selected.some(({ id }) => id === chat.id)}
              selecting={isModeOn || selected.length > 0}
              onToggle={toggle}
            />
          ))}
        </section>
      ))}
      {end}
    </>
  );
}
