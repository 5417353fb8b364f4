/*
 * Shows the dropdown of one chat's actions and the dialogs that some of them open. The dropdown
 * closes when an action is chosen or its row disappears, while the dialogs live in the component
 * around it and so can outlast it. Simple changes go straight through the list's shared `change`,
 * and the follow-up comes from the provider that wraps both parts. The row is found by its element
 * id each time, because a change can move it to another group.
 */
import {
  Archive,
  ArchiveRestore,
  CalendarClock,
  Check,
  Cpu,
  FolderInput,
  Pencil,
  Pin,
  PinOff,
  RotateCcw,
} from 'lucide-react';
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { ProviderGlyph } from '#/ui/aiModels/ProviderGlyph.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { RowMenu } from '#/ui/kit/RowMenu.tsx';
import { type ChatPatch, useListedChat } from '../client.ts';
import { FollowUpProvider } from '../followUps/FollowUpProvider.tsx';
import { useChatFollowUp } from '../followUps/followUpContext.ts';
import { useChatModels } from '../models/client.ts';
import { type ChatSession, formatChatTitle } from '../records.ts';
import styles from './ChatActionsMenu.module.css';
import { ChatModelDialog } from './ChatModelDialog.tsx';
import { useChatActions } from './chatActionsContext.ts';
import { MoveToProjectDialog } from './MoveToProjectDialog.tsx';
import { RenameChatDialog } from './RenameChatDialog.tsx';

interface ChatActionsMenuProps {
  /** The chat as it was when its menu opened. */
  opened: ChatSession;
  /**
   * Concerns the dropdown only. A dialog may still be open when this is false.
   */
  isOpen: boolean;
  onClose: () => void;
}

type ChatDialog = 'rename' | 'move' | 'model';

export function ChatActionsMenu({ opened, isOpen, onClose }: ChatActionsMenuProps) {
  // The listed chat has the latest changes, such as a new title. Once it has left the list, the
  // opened one keeps the dialogs working.
  const chat = useListedChat(opened.id) ?? opened;
  const anchorId = useChatActions().anchorId(chat.id);
  const [dialog, setDialog] = useState<ChatDialog>();
  const closeDialog = () => {
    // The focus moves a frame later, when the dialog is gone from the page and can't hold on to
    // it.
    setDialog(undefined);
    // Looked up again: the row may be in another group by now.
    requestAnimationFrame(() => focusRow(document.getElementById(anchorId)));
  };
  return (
    <FollowUpProvider chatId={chat.id} enabled={isOpen && !chat.read_only}>
      {isOpen && (
        <ChatActionsDropdown
          chat={chat}
          anchorId={anchorId}
          onDialog={(next) => {
            // First reset what is left of the last one, such as a model's failure.
            setDialog(undefined);
            // Waits a frame so that the empty state is rendered first. Setting both at once would
            // be one update, and choosing the same dialog again would keep its old state.
            requestAnimationFrame(() => setDialog(next));
          }}
          onClose={onClose}
        />
      )}
      {dialog === 'rename' && <RenameChatDialog chat={chat} onClose={closeDialog} />}
      {dialog === 'move' && <MoveToProjectDialog chat={chat} onClose={closeDialog} />}
      {dialog === 'model' && (
        <ChatModelDialog chat={chat} anchorId={anchorId} onClose={closeDialog} />
      )}
    </FollowUpProvider>
  );
}

function focusRow(row: HTMLElement | null): void {
  // The row's first link or button, or the row itself if it has none. Nothing happens if the row
  // is gone.
  const control = row?.querySelector<HTMLElement>('a, button') ?? row;
  control?.focus({ preventScroll: true });
}

interface ChatActionsDropdownProps {
  chat: ChatSession;
  anchorId: string;
  onDialog: (dialog: ChatDialog) => void;
  onClose: () => void;
}

const icon = { size: 16, strokeWidth: 1.75, 'aria-hidden': true } as const;

function ChatActionsDropdown({ chat, anchorId, onDialog, onClose }: ChatActionsDropdownProps) {
  const { projects, change } = useChatActions();
  const followUp = useChatFollowUp();
  // Undefined while the models load, or if the chat's model is no longer among them. The entry
  // then shows the plain id with a general icon.
  const model = useChatModels().data?.find(({ id }) => id === chat.model_id);
  const row = useMovingRow(anchorId, onClose);
  const { status, pinned } = chat;
  // While the chat is working, its model can't be changed and it can't be settled. The other
  // entries stay available.
  const isWorking = status === 'working';
  const isArchived = status === 'archived';
  // Returns a handler, so `patch({ pinned: true })` in the markup sends nothing until the entry is
  // selected.
  const patch = (changed: ChatPatch) => () =>
    change(chat.id, changed, 'Could not update this chat.');

  return (
    <RowMenu
      label={`Actions for ${formatChatTitle(chat)}`}
      row={row}
      className={styles.menu}
      onClose={onClose}
    >
      <MenuItem icon={<Pencil {...icon} />} onSelect={() => onDialog('rename')}>
        Rename
      </MenuItem>
      <MenuItem
        icon={<FolderInput {...icon} />}
        hint={projects?.find(({ id }) => id === chat.project_id)?.name ?? 'Unfiled'}
        onSelect={() => onDialog('move')}
      >
        Move to project
      </MenuItem>
      <MenuItem
        icon={model ? <ProviderGlyph provider={model.provider} /> : <Cpu {...icon} />}
        hint={model?.label ?? chat.model_id}
        disabled={isWorking}
        onSelect={() => onDialog('model')}
      >
        Model
      </MenuItem>
      <MenuItem
        icon={pinned ? <PinOff {...icon} /> : <Pin {...icon} />}
        onSelect={patch({ pinned: !pinned })}
      >
        {pinned ? 'Unpin' : 'Pin'}
      </MenuItem>
      {status === 'settled' ? (
        <MenuItem
          icon={<RotateCcw {...icon} />}
          hint="Show in Recent"
          onSelect={patch({ status: 'done' })}
        >
          Reopen
        </MenuItem>
      ) : (
        <MenuItem
          icon={<Check {...icon} />}
          hint={isWorking ? 'Not while Ostrel works' : 'Hide from Recent'}
          disabled={isWorking}
          onSelect={patch({ status: 'settled' })}
        >
          Settle
        </MenuItem>
      )}
      <MenuItem
        icon={isArchived ? <ArchiveRestore {...icon} /> : <Archive {...icon} />}
        onSelect={patch({ status: isArchived ? 'done' : 'archived' })}
      >
        {isArchived ? 'Unarchive' : 'Archive'}
      </MenuItem>
      {!chat.read_only && followUp?.followup && followUp.followup.status !== 'deleted' && (
        <MenuItem
          icon={<CalendarClock {...icon} />}
          hint={followUp.followup.schedule_summary}
          onSelect={() => requestAnimationFrame(followUp.showDetails)}
        >
          Follow-up
        </MenuItem>
      )}
    </RowMenu>
  );
}

/** The row that the menu belongs to, also in another group. The menu closes when the row is gone. */
function useMovingRow(id: string, onGone: () => void): HTMLElement | null {
  const [row, setRow] = useState(() => document.getElementById(id));
  // An effect event, so the observer below is set up just once and still uses the latest `id` and
  // `onGone`.
  const follow = useEffectEvent(() => {
    const now = document.getElementById(id);
    // When a row moves to another group, React may create a new element with the same id, and the
    // menu must be anchored to that one. Setting the same element again changes nothing, so
    // unrelated changes of the page are harmless.
    if (now) setRow(now);
    else onGone();
  });
  // A layout effect starts to observe before the browser paints, which leaves little time for a
  // move to go unnoticed.
  useLayoutEffect(() => {
    const observer = new MutationObserver(() => follow());
    // Observes the whole page, since the row may reappear under any parent.
    observer.observe(document.body, { childList: true, subtree: true });
    return () => observer.disconnect();
  }, []);
  // Some systems open their own menu when the menu key is released, and this one has the focus by then.
  useEffect(() => {
    const suppress = (event: Event) => event.preventDefault();
    // On the window, because the event goes to whichever element has the focus. Other context
    // menus are blocked too until this one unmounts.
    window.addEventListener('contextmenu', suppress);
    return () => window.removeEventListener('contextmenu', suppress);
  }, []);
  return row;
}
