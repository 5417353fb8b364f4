/*
 * Keeps one menu for a whole list and gives the rows a context to open it and to change their
 * chats. A row calls `openMenu` or `change` with its chat's id or record, and gets back which menu
 * is open and which change failed. The menu itself is rendered after the rows, outside of them.
 */
import { type ReactNode, useId, useMemo, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { useChatProjects } from '../projects/useChatProjects.ts';
import type { ChatSession } from '../records.ts';
import { ChatActionsContext, type ChatRowActions } from './chatActionsContext.ts';
import { useChatPatch } from './client.ts';

const ChatActionsMenu = lazyScreen(
  async () => (await import('./ChatActionsMenu.tsx')).ChatActionsMenu,
);

/**
 * The menu that all rows of a list share, with its dialogs and failures. Rows don't have their own,
 * since a row may move to another group or leave the list while they are open.
 */
export function ChatActions({ children }: { children: ReactNode }) {
  // Sets the row ids of this list apart from those of another list on the page with the same
  // chats.
  const listId = useId();
  const phone = useDeviceClass() === 'mobile';
  const projects = useChatProjects().data;
  const patch = useChatPatch();
  // Closing the menu only clears `isOpen`. The entry stays, since a dialog opened from the menu is
  // rendered inside it.
  const [menu, setMenu] = useState<{ chat: ChatSession; isOpen: boolean }>();
  const [pressed, setPressed] = useState<ChatRowActions['failure']>();
  // The row shows it.
  useFailureText(patch, '');
  // `pressed` outlives its request, so it counts as a failure only while the patch has an error.
  const failure = patch.error ? pressed : undefined;
  const menuOf = menu?.isOpen ? menu.chat.id : undefined;
  const { mutate } = patch;
  const dismissFailure = useStableCallback(patch.reset);

  // A new value renders all rows that use the context again, so it is only made when one of these
  // changes.
  const actions = useMemo<ChatRowActions>(
    () => ({
      ...{ phone, projects, menuOf, failure },
      anchorId: (chat) => `${listId}${chat}`,
      openMenu: (chat) => setMenu({ chat, isOpen: true }),
      change: (chat, changed, text) => {
        setPressed({ chat, text });
        mutate({ id: chat, ...changed });
      },
      dismissFailure,
    }),
    [phone, projects, menuOf, failure, listId, mutate, dismissFailure],
  );

  return (
    <ChatActionsContext value={actions}>
      {children}
      {menu && (
        <OverPage key={menu.chat.id} onClose={() => setMenu(undefined)}>
          <ChatActionsMenu
            opened={menu.chat}
            isOpen={menu.isOpen}
            onClose={() => setMenu({ chat: menu.chat, isOpen: false })}
          />
        </OverPage>
      )}
    </ChatActionsContext>
  );
}
