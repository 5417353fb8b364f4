/*
 * Joins a chat's queued messages, as read from the server, with the local state of one visit to
 * that chat. The visit is made anew when the cache, user, chat or drafts change, and the effect
 * then leaves the old one before it arrives at the new one. Callers get one object: the merged
 * messages, the visit's state and its operations.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { useCurrentUser } from '#/api/tokens.ts';
import { useChatDrafts } from '../composer/chatDrafts.ts';
import { useWaitingMessages } from './client.ts';
import { createLineOperations, withAhead } from './lineOperations.ts';

export type WaitingLineControl = ReturnType<typeof useWaitingLine>;

/** The queued messages of a chat, and everything that can be done with them. */
export function useWaitingLine(chat: string | null, pending: boolean) {
  const cache = useQueryClient();
  const user = useCurrentUser()?.id;
  const drafts = useChatDrafts();
  const { data: line = [] } = useWaitingMessages(chat, pending);
  const visit = useMemo(
    () => createLineOperations({ cache, user, chat, drafts }),
    [cache, user, chat, drafts],
  );
  const state = useSyncExternalStore(visit.subscribe, visit.state);

  useEffect(() => {
    visit.arrive();
    // Closing or reloading the page must not block the queue either.
    window.addEventListener('pagehide', visit.close);
    // A page restored from the browser's back/forward cache keeps its React tree, so the effect
    // doesn't run again and the visit would stay closed. The event also follows a normal load, so
    // `arrive` can run twice with no `close` between.
    window.addEventListener('pageshow', visit.arrive);
    return () => {
      window.removeEventListener('pagehide', visit.close);
      window.removeEventListener('pageshow', visit.arrive);
      visit.leave();
    };
  }, [visit]);

  return {
    messages: withAhead(line, state.ahead),
    ...state,
    ...visit.operations,
  };
}
