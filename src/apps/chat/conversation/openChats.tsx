/*
 * Shows the latest open chats in two forms: a list by day, with a button that opens the sheet of
 * all chats, and a set of cards. Both take their chats from one hook and differ in how many they
 * ask for. The list also reports a failed read and keeps room while there is nothing to show yet,
 * whereas the cards are left out until there are chats.
 */
import { ChevronRight } from 'lucide-react';
import { memo, useId, useMemo } from 'react';
import { useOpenPhoneSheet } from '#/ui/frame/phoneSheet.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useRoom } from '#/ui/page/rooms.ts';
import { chatErrorText } from '../chatErrorText.ts';
import { useChatConversations } from '../client.ts';
import { ChatActions } from '../history/ChatActions.tsx';
import { ChatRow } from '../history/ChatRow.tsx';
import { ChatsByDay } from '../history/ChatsByDay.tsx';
import { isOpenChat, newestFirst } from '../records.ts';
import styles from './openChats.module.css';

/** Below the greeting on a phone, which has no sidebar. */
export const HomeChatsSection = memo(function HomeChatsSection() {
  const chats = useLatestOpenChats(12);
  // Read here as well as in the hook, because the hook gives an empty list both for no chats and
  // for no data, and this section must tell them apart.
  const { data, error } = useChatConversations();
  const { height, contents } = useRoom('your chats');
  const openSheet = useOpenPhoneSheet();
  const heading = useId();
  return (
    <section className={styles.yours} aria-labelledby={heading}>
      <h2 id={heading} className={styles.heading}>
        Your chats
      </h2>
      {error && (
        <div className={styles.failure}>
          <ReadFailure isFirst={!data}>{chatErrorText(error)}</ReadFailure>
        </div>
      )}
      {data || error ? (
        <div ref={contents}>
          <ChatsByDay chats={chats} />
        </div>
      ) : (
        <div style={{ height }} />
      )}
      <Button
        className={styles.all}
        variant="ghost"
        size="sm"
        aria-haspopup="dialog"
        onClick={() => openSheet('chats')}
      >
        All chats and projects
        <ChevronRight size={16} aria-hidden="true" />
      </Button>
    </section>
  );
});

/** Below the composer on a computer. */
export const PickUpList = memo(function PickUpList() {
  const chats = useLatestOpenChats(6);
  const heading = useId();
  return (
    <ChatActions>
      {chats.length > 0 && (
        <section className={styles.pickUp} aria-labelledby={heading}>
          <h2 id={heading} className={styles.heading}>
            Pick up
          </h2>
          <div className={styles.cards}>
            {chats.map((chat) => (
              <ChatRow key={chat.id} chat={chat} preview card />
            ))}
          </div>
        </section>
      )}
    </ChatActions>
  );
});

function useLatestOpenChats(count: number) {
  const { data } = useChatConversations();
  // Filters before it cuts, so that chats that aren't open take no place: with 12 open chats among
  // 20, a count of 12 gives all 12.
  return useMemo(() => newestFirst(data?.filter(isOpenChat) ?? []).slice(0, count), [data, count]);
}
