/*
 * Joins the controller of one chat's follow-up with the dialogs that edit it, and shares the
 * resulting controls through context. What is open lives in local state, tagged with its chat so
 * that it is dropped when the chat changes. An open dialog keeps the controller enabled and
 * replaces the floating notice and failure, which appear only when there is none.
 */
import { type ReactNode, Suspense, useState } from 'react';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { FloatingFailure, FloatingNotice } from '../FloatingNotice.tsx';
import type { OpenFollowUpDialogs } from './FollowUpDialogs.tsx';
import { FollowUpFeedback, ReloadButton } from './FollowUpNotices.tsx';
import { type ChatFollowUpControls, FollowUpContext } from './followUpContext.ts';
import { useFollowUpController } from './useFollowUpController.ts';

/**
 * The dynamic import keeps the dialogs' code out of the first load; the import of their type above
 * is erased and doesn't pull it in.
 */
const FollowUpDialogs = lazyScreen(
  async () => (await import('./FollowUpDialogs.tsx')).FollowUpDialogs,
);

interface FollowUpProviderProps {
  chatId: string | null | undefined;
  enabled: boolean;
  children: ReactNode;
}

/** Provides one chat's follow-up to its children, and renders its dialogs and notices. */
export function FollowUpProvider({ chatId, enabled, children }: FollowUpProviderProps) {
  const chat = chatId ?? undefined;
  const [dialogs, setDialogs] = useState<OpenFollowUpDialogs & { chat: typeof chat }>({ chat });
  const [reloads, setReloads] = useState(0);
  // Setting state during render makes React start over before it shows anything, so a dialog of
  // the previous chat never appears in the new one. The new state carries the current chat, which
  // makes the condition false the next time and ends the loop.
  if (dialogs.chat !== chat) setDialogs({ chat });
  const hasDialog = Boolean(dialogs.details || dialogs.schedule || dialogs.deleting);
  // A dialog outlives the menu that opened it, and keeps polling.
  const controller = useFollowUpController(chat, enabled || hasDialog);
  const { followup, item, error, dismissError } = controller;

  // An update may arrive late, after a request. If a reload begun in one chat ends when another is
  // on screen, the tags differ and the state is left as it is.
  const change = (next: (open: OpenFollowUpDialogs) => OpenFollowUpDialogs) =>
    setDialogs((open) => (open.chat === chat ? { ...next(open), chat } : open));
  // Clears the last error first, or the dialog would open with the failure of an earlier action in
  // it.
  const show = (dialog: OpenFollowUpDialogs) => {
    dismissError();
    change((open) => ({ ...open, ...dialog }));
  };
  const controls: ChatFollowUpControls = {
    ...controller,
    // Keeps the record as it was at the click, so later polls don't change it under the dialog.
    showDetails: () => show({ details: followup }),
    editSchedule: () => show({ schedule: followup }),
    confirmDelete: () => show({ deleting: true }),
    reload: async () => {
      // A failed refetch leaves the dialogs and the error as they are. On success only the dialogs
      // already open get the fresh record; if there is no follow-up any more, they get null and
      // close.
      const { isSuccess, data: fresh = null } = await item.refetch();
      if (!isSuccess) return false;
      dismissError();
      change((open) => ({
        ...open,
        details: open.details ? fresh : null,
        schedule: open.schedule ? fresh : null,
      }));
      // Counts successful reloads, so the dialogs can tell that one took place even if the record
      // came back the same.
      setReloads((count) => count + 1);
      return true;
    },
  };

  return (
    <FollowUpContext value={controls}>
      {children}
      {hasDialog ? (
        <ErrorBoundary>
          <Suspense>
            <FollowUpDialogs controls={controls} open={dialogs} reloads={reloads} change={change} />
          </Suspense>
        </ErrorBoundary>
      ) : (
        <>
          {controls.feedback && (
            <FloatingNotice>
              <FollowUpFeedback controls={controls} />
            </FloatingNotice>
          )}
          {error && (
            <FloatingFailure onDismiss={dismissError}>
              {error}
              <ReloadButton controls={controls} />
            </FloatingFailure>
          )}
        </>
      )}
    </FollowUpContext>
  );
}
