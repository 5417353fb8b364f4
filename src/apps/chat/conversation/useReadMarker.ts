/*
 * Clears the unread flag of the chat on screen, at once in the cached lists and then on the
 * server. The hook tells the marker which chat is shown and in which version, and asks it to mark
 * when something relevant changes or the page becomes visible. `show` has to come before `mark`,
 * which takes the chat from it.
 */
import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useRef } from 'react';
import { useCurrentUser } from '#/api/tokens.ts';
import { useWhenVisible } from '#/ui/page/useWhenVisible.ts';
import { chatQueryKeys, markChatSessionRead } from '../client.ts';
import type { ChatSession } from '../records.ts';

/** Marks the chat on screen as read: when it opens, when it becomes unread, and around each reply. */
export function useReadMarker(
  id: string | null,
  chat: ChatSession | undefined,
  busy: boolean,
  runStart: string | undefined,
): void {
  const cache = useQueryClient();
  const user = useCurrentUser()?.id;
  const marker = useMemo(() => (user ? createReadMarker(cache, user) : null), [cache, user]);
  const previous = useRef<{ id: string | null; busy: boolean; runStart: string | undefined }>(null);
  const { unread, updated_at } = chat ?? {};

  useEffect(() => {
    const before = previous.current;
    previous.current = { id, busy, runStart };
    marker?.show(id, updated_at);
    // A run that ends or gives way to another counts, one that merely begins doesn't: busy from
    // false to true leaves this false.
    const runChanged = before?.busy && (!busy || before.runStart !== runStart);
    // At first `before` is null, so its id differs even from a null `id`, and an opened chat is
    // marked.
    if (before?.id !== id || unread || runChanged) marker?.mark();
    return () => marker?.show(null);
  }, [marker, id, unread, updated_at, busy, runStart]);

  useWhenVisible(() => marker?.mark({ forced: true }));
}

/** One request per chat at a time. A failed one is not repeated until the chat has changed. */
export function createReadMarker(cache: QueryClient, user: string) {
  let shown = { id: null as string | null, version: '' };
  let failedVersion: string | undefined;
  const underWay = new Set<string>();
  const askedAgain = new Set<string>();

  async function mark({ forced = false } = {}): Promise<void> {
    const { id } = shown;
    if (!id || document.visibilityState === 'hidden') return;
    if (!forced && shown.version === failedVersion) return;
    failedVersion = undefined;
    for (const queryKey of [chatQueryKeys.conversations(user), chatQueryKeys.searches(user)]) {
      // Returning undefined leaves a cached list as it is, so lists without this unread chat
      // aren't replaced.
      cache.setQueriesData<ChatSession[]>({ queryKey }, (chats) =>
        chats?.some((chat) => chat.id === id && chat.unread)
          ? chats.map((chat) => (chat.id === id ? { ...chat, unread: false } : chat))
          : undefined,
      );
    }
    // However many calls come during a request, one more follows it, and only if the chat is still
    // shown.
    if (underWay.has(id)) return void askedAgain.add(id);
    underWay.add(id);
    try {
      await markChatSessionRead(user, id);
    } catch {
      if (shown.id === id) failedVersion = shown.version;
      // The flag was cleared before the request, so the lists are loaded again to show what the
      // server has.
      cache.invalidateQueries({ queryKey: chatQueryKeys.conversations(user) });
    }
    underWay.delete(id);
    if (askedAgain.delete(id) && shown.id === id) await mark();
  }

  return {
    mark,
    show(id: string | null, updatedAt = '') {
      shown = { id, version: `${id} ${updatedAt}` };
    },
  };
}
