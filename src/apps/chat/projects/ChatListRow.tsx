/*
 * Draws one chat as a row with its project icon, title, preview, status and, except on phones, an
 * actions button. The row keeps no selection state: it reports a toggle by id and gets `selected`
 * back from its parent. A click on the link does one of three things, decided in `follow`: nothing
 * after a long press, a toggle while selecting on a phone, or else normal navigation.
 */
import { Ellipsis } from 'lucide-react';
import { type MouseEvent, memo } from 'react';
import { Link } from 'react-router';
import { dragSource } from '#/ui/gestures/dragAndDrop.ts';
import { useLongPress } from '#/ui/gestures/useLongPress.ts';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { MarkedMatches } from '#/ui/page/MarkedMatches.tsx';
import { RowFailure } from '../history/ChatRow.tsx';
import { ChatStatusDot } from '../history/ChatStatusDot.tsx';
import { useChatActions } from '../history/chatActionsContext.ts';
import { chatPath } from '../history/records.ts';
import { type ChatSession, formatChatTitle } from '../records.ts';
import styles from './ChatListRow.module.css';
import { ProjectIcon } from './ProjectIcon.tsx';

interface ChatListRowProps {
  chat: ChatSession;
  query: string;
  selected: boolean;
  /** Every row shows its checkbox. */
  selecting: boolean;
  /**
   * Takes the id so that one function can serve all rows; a new one for each row would defeat
   * `memo`.
   */
  onToggle: (id: string) => void;
}

/**
 * `memo` skips a render while the props are the same objects and values. It does not hold back
 * updates that come through the hooks inside.
 */
export const ChatListRow = memo(function ChatListRow({
  chat,
  query,
  selected,
  selecting,
  onToggle,
}: ChatListRowProps) {
  const { phone, projects, anchorId, openMenu, menuOf } = useChatActions();
  const title = formatChatTitle(chat);
  const toggle = () => onToggle(chat.id);
  // Wanted only on a phone before a selection has begun; after that a tap is enough.
  const longPress = useLongPress(toggle, phone && !selecting);
  const follow = (event: MouseEvent) => {
    // Lifting the finger can still produce a click, which would open the chat that was just
    // selected.
    if (longPress.wasLongPress()) return event.preventDefault();
    // Without a phone the checkbox does the selecting, so the link opens the chat even during a
    // selection.
    if (!phone || !selecting) return;
    // The router's `Link` runs this handler first and does not navigate once the default is
    // prevented.
    event.preventDefault();
    toggle();
  };

  // `|| undefined` leaves the attribute out. React would write false as "false", and a style for
  // `[data-selected]` would still match.
  return (
    <>
      <div
        className={styles.row}
        data-status={chat.status}
        data-selected={selected || undefined}
        data-selecting={selecting || undefined}
      >
        <span className={styles.leading}>
          <ProjectIcon project={projects?.find(({ id }) => id === chat.project_id)} />
          {(!phone || selecting) && (
            <Checkbox label={`Select ${title}`} hideLabel checked={selected} onChange={toggle} />
          )}
        </span>
        <Link
          {...longPress.handlers}
          {...dragSource('text/plain', chat.id, !phone)}
          to={chatPath(chat.id)}
          className={styles.link}
          // The finger of the long press that began the selection is still down.
          onContextMenu={(event) => phone && event.preventDefault()}
          onClick={follow}
        >
          <span className={styles.title}>
            <MarkedMatches text={title} query={query} firstOnly />
          </span>
          <ChatListPreview chat={chat} query={query} />
        </Link>
        <ChatStatusDot chat={chat} />
        {!phone && (
          <IconButton
            id={anchorId(chat.id)}
            label={`Actions for ${title}`}
            className={styles.actions}
            aria-haspopup="menu"
            aria-expanded={menuOf === chat.id}
            onClick={() => openMenu(chat)}
          >
            <Ellipsis size={16} aria-hidden="true" />
          </IconButton>
        )}
      </div>
      <RowFailure chat={chat.id} />
    </>
  );
});

function ChatListPreview({
  chat: { match, preview },
  query,
}: {
  chat: ChatSession;
  query: string;
}) {
  // A match in a message comes before the last words of the chat, and `||` lets an empty match
  // fall through to them. "You: " is put only before the preview, not before a match.
  const text = match || preview?.text;
  if (!text) return null;
  return (
    <span className={styles.preview}>
      {match ? 'In a message: ' : preview?.role === 'user' && 'You: '}
      <MarkedMatches text={text} query={query} firstOnly />
    </span>
  );
}
