/*
 * Lists chats under day headings, newest first, and draws only as many as the growing list has
 * reached. The order of steps matters: sort, cut, then group, so a day gets a heading only once
 * one of its chats is shown.
 */
import { memo, useMemo } from 'react';
import { useNow } from '#/ui/dates/useNow.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { type ChatSession, newestFirst } from '../records.ts';
import { ChatActions } from './ChatActions.tsx';
import styles from './ChatHistory.module.css';
import { ChatRow } from './ChatRow.tsx';
import { groupChatsByDay } from './records.ts';

interface ChatsByDayProps {
  chats: readonly ChatSession[];
  activeId?: string | undefined;
  /** A different search starts the list from the top again. */
  search?: string;
}

export const ChatsByDay = memo(function ChatsByDay({
  chats,
  activeId,
  search = '',
}: ChatsByDayProps) {
  // Refreshed each minute, so the day labels move on while the page stays open. The sorted list is
  // memoized and isn't sorted again for it.
  const now = useNow(60_000);
  const sorted = useMemo(() => newestFirst(chats), [chats]);
  const { shown, end } = useGrowingList(chats.length, { of: search, step: 10 });
  return (
    <ChatActions>
      {groupChatsByDay(sorted.slice(0, shown), now).map((group) => (
        <section key={group.label}>
          <h3 className={styles.day}>{group.label}</h3>
          {group.chats.map((chat) => (
            <ChatRow key={chat.id} chat={chat} active={chat.id === activeId} />
          ))}
        </section>
      ))}
      {end}
    </ChatActions>
  );
});
