/*
 * Draws one chat as a link with its project icon, title, status dot and optional last words, and
 * gathers the ways to act on it. A long press, a right click or a menu key opens the menu that the
 * surrounding ChatActions holds; a left swipe on a phone or the Settle button settles the chat.
 * Both go through the shared context, which also hands back the latest failure, shown under the
 * row it belongs to. A press or swipe also ends in a click, which must not open the chat.
 */
import { mergeProps } from '@base-ui/react/merge-props';
import { Check } from 'lucide-react';
import { type KeyboardEvent, type MouseEvent, memo } from 'react';
import { Link } from 'react-router';
import { dragSource } from '#/ui/gestures/dragAndDrop.ts';
import { useLongPress } from '#/ui/gestures/useLongPress.ts';
import { useSwipeLeft } from '#/ui/gestures/useSwipeLeft.ts';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { ProjectIcon } from '../projects/ProjectIcon.tsx';
import { type ChatSession, formatChatTitle } from '../records.ts';
import styles from './ChatRow.module.css';
import { ChatStatusDot } from './ChatStatusDot.tsx';
import { useChatActions } from './chatActionsContext.ts';
import { canBeSettled, chatPath, previewLine } from './records.ts';

interface ChatRowProps {
  chat: ChatSession;
  /** This chat is on screen. */
  active?: boolean;
  /** Shows the last words of the chat. */
  preview?: boolean;
  card?: boolean;
}

/** One chat of a list. It has to be inside that list's `ChatActions`. */
export const ChatRow = memo(function ChatRow({ chat, active, preview, card }: ChatRowProps) {
  const { phone, projects, anchorId, openMenu, menuOf, change } = useChatActions();
  const title = formatChatTitle(chat);
  // Stays false without preview, and then the line of last words is left out.
  const lastWords = preview && previewLine(chat);
  const settle = () => change(chat.id, { status: 'settled' }, 'Could not settle this chat.');
  const longPress = useLongPress(() => openMenu(chat), phone);
  // Swiping is on only for phones and for chats that can still be settled, the same condition that
  // shows the Settle button.
  const swipe = useSwipeLeft(settle, phone && canBeSettled(chat));

  // Preventing the default keeps the browser's own context menu from opening along with this one.
  const askForMenu = (event: MouseEvent | KeyboardEvent) => {
    event.preventDefault();
    openMenu(chat);
  };
  // mergeProps chains handlers for the same event. With a plain spread, a later onClick or
  // onKeyDown would replace the one of a gesture.
  const handlers = mergeProps<'a'>(longPress.handlers, swipe.handlers, {
    onContextMenu: askForMenu,
    onKeyDown: (event) => {
      if (event.key === 'ContextMenu' || (event.key === 'F10' && event.shiftKey)) askForMenu(event);
    },
    onClick: (event) => {
      // Building the array calls both functions each time; with || a long press would skip the
      // call to wasSwipe. If either is true, the click is the tail of a gesture, and preventing
      // its default stops the Link from navigating.
      if (![longPress.wasLongPress(), swipe.wasSwipe()].includes(true)) return;
      event.preventDefault();
      event.stopPropagation();
    },
  });

  return (
    <div>
      <div
        id={anchorId(chat.id)}
        className={classes(
          styles.row,
          canBeSettled(chat) && styles.settles,
          card && styles.card,
          swipe.offset < 0 && styles.swiped,
        )}
      >
        {swipe.offset < 0 && (
          <span className={styles.beneath} style={{ width: -swipe.offset }} aria-hidden="true">
            <Check size={16} />
            Settle
          </span>
        )}
        <Link
          {...handlers}
          {...dragSource('text/plain', chat.id, !phone)}
          to={chatPath(chat.id)}
          className={styles.link}
          style={swipe.style}
          data-chat-row=""
          data-menu={menuOf === chat.id || undefined}
          aria-haspopup="menu"
          aria-current={active ? 'page' : undefined}
        >
          <ProjectIcon project={projects?.find(({ id }) => id === chat.project_id)} />
          <span className={styles.title}>{title}</span>
          <span className={styles.mark}>
            <ChatStatusDot chat={chat} />
          </span>
          {lastWords && <span className={styles.preview}>{lastWords}</span>}
        </Link>
        {canBeSettled(chat) && (
          <IconButton
            label={`Settle ${title}`}
            title="Settle"
            className={styles.settle}
            onClick={settle}
          >
            <Check size={16} aria-hidden="true" />
          </IconButton>
        )}
      </div>
      <RowFailure chat={chat.id} />
    </div>
  );
});

/**
 * The context holds one failure for the whole list, so each row compares the failure's chat with
 * its own id. With no failure the comparison is with undefined, and nothing is shown.
 */
export function RowFailure({ chat }: { chat: string }) {
  const { failure } = useChatActions();
  if (failure?.chat !== chat) return null;
  return (
    <p role="alert" className={styles.failure}>
      {failure.text}
    </p>
  );
}
