import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { requestData, useWrite } from '#/api/appData.ts';
import { requestLongData } from '#/api/longAnswer.ts';
import { serverPath } from '#/api/serverPath.ts';
import { rememberUser, useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import { changesAhead, chatQueryKeys, chatSessionPath } from '../client.ts';
import { chatListKeys } from '../projects/client.ts';
import type { ChatSession } from '../records.ts';

const sessions = '/api/v1/ai/chat/sessions';

interface SearchOptions {
  projectId?: string | undefined;
  unfiled?: boolean;
  /** Keeps the last results until the next ones are loaded. */
  keepsLast?: boolean;
}

/** Searches titles and messages. A blank text asks nothing. */
export function useChatSearch(q: string, options: SearchOptions = {}) {
  const { projectId, unfiled = false, keepsLast } = options;
  const enabled = q.trim() !== '';
  const params = { q, project_id: projectId, unfiled };
  return useQuery({
    ...userQuery(
      (user) => [...chatQueryKeys.searches(user), q, projectId, unfiled],
      ({ signal }) =>
        requestLongData<ChatSession[]>({ url: sessions, method: 'GET', params, signal }),
      enabled,
    ),
    // Any new message may change the results.
    staleTime: 5000,
    // Not polled, and a short text finds thousands.
    structuralSharing: false,
    ...(keepsLast && enabled && { placeholderData: keepPreviousData }),
  });
}

export type ChatPatch = Partial<Pick<ChatSession, 'title' | 'status' | 'pinned' | 'project_id'>>;

export type ChatBatch = { session_ids: string[] } & (
  | Pick<ChatSession, 'project_id'>
  | { status: 'done' | 'settled' | 'archived' }
);

/** Changes one chat. The lists show the change at once, and undo it if it fails. */
export function useChatPatch(onSaved?: () => void) {
  const cache = useQueryClient();
  const user = useCurrentUser()?.id;
  const queryKey = chatQueryKeys.conversations(user);
  const show = (id: string, change: ChatPatch) =>
    cache.setQueryData<ChatSession[]>(queryKey, (chats) =>
      chats?.map((chat) => (chat.id === id ? { ...chat, ...change } : chat)),
    );

  const patch = async ({ id, ...change }: { id: string } & ChatPatch) => {
    await cache.cancelQueries({ queryKey });
    const before = cache.getQueryData<ChatSession[]>(queryKey)?.find((chat) => chat.id === id);
    const others = () => (changesAhead.get(id) ?? []).filter((other) => other !== change);
    changesAhead.set(id, [...others(), change]);
    show(id, change);
    try {
      await sendChange(chatSessionPath(id), 'PATCH', change);
    } catch (failure) {
      // Undo only this change: there may be later ones.
      if (before) show(id, pick(before, Object.keys(change)));
      throw failure;
    } finally {
      if (others().length) changesAhead.set(id, others());
      else changesAhead.delete(id);
    }
  };
  return useWrite(patch, { changes: chatListKeys(user), onSaved });
}

const pick = (chat: ChatSession, fields: string[]): ChatPatch =>
  Object.fromEntries(Object.entries(chat).filter(([field]) => fields.includes(field)));

/** Moves several chats, or sets their status. */
export function useChatBatch() {
  return useWrite((batch: ChatBatch) => sendChange(`${sessions}/batch`, 'POST', batch), {
    changes: chatListKeys(useCurrentUser()?.id),
  });
}

export const chatChangeEvent = 'chat-change';

/** Changes that may hide a chat by surprise can be undone; renaming, pinning and settling can't. */
async function sendChange(url: string, method: 'PATCH' | 'POST', data: ChatPatch): Promise<void> {
  const isSameUser = rememberUser();
  const { batch_id } = await requestData<{ batch_id: string }>({ url, method, data });
  const isOffered = data.project_id !== undefined || (data.status && data.status !== 'settled');
  if (isOffered && isSameUser()) {
    window.dispatchEvent(new CustomEvent(chatChangeEvent, { detail: batch_id }));
  }
}

export function useUndoChatBatch() {
  return useWrite(
    (batch: string) =>
      apiRequest({ url: serverPath`/api/v1/ai/chat/batches/${batch}/undo`, method: 'POST' }),
    // Only the server knows what it has undone, so refetch everything.
    { changes: [[]], waitsForReads: false },
  );
}
