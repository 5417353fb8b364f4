import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { request } from '#/api/calls.ts';
import { requestLongData } from '#/api/longAnswer.ts';
import { attempt, leftOf, type Memory, sender, setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SaveOptions, useSave } from '#/api/useSave.ts';
import {
  type ChatBatch,
  type ChatChange,
  type ChatPatch,
  chatChangeKey,
  chatQueryKeys,
  chatSessionPath,
  offerUndo,
  sessions,
  useChatName,
} from '../client.ts';
import { chatListKeys } from '../projects/useChatProjects.ts';
import type { ChatSession } from '../records.ts';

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

interface Filing {
  url: string;
  method: 'PATCH' | 'POST';
  data: ChatBatch | ChatPatch;
}

/** Answers with the id with which it can be undone, or a blank one. */
const fileChats = sender('chat/file', async ({ data, ...request }: Filing, memory) => {
  const isRepeated = memory.unanswered !== undefined;
  const left = 'session_ids' in data ? leftOfBatch(data, memory) : leftOf(data, memory);
  if (!left) return '';
  const { batch_id } = await attempt<{ batch_id: string }>(memory, { ...request, data: left });
  // Undoing the second of two equal changes brings nothing back.
  return isRepeated ? '' : batch_id;
});

function leftOfBatch({ session_ids, ...to }: ChatBatch, memory: Memory) {
  const left = session_ids.filter((id) => leftOf(to, memory, `${id}/`));
  return left.length > 0 ? { ...to, session_ids: left } : undefined;
}

/** Changes one chat. All lists show the change at once. */
export function useChatPatch(options?: SaveOptions<ChatChange, string>) {
  const nameOf = useChatName();
  return useSave(
    ({ id, ...data }: ChatChange) =>
      setting(fileChats({ url: chatSessionPath(id), method: 'PATCH', data }), Object.keys(data)),
    {
      scope: sessions,
      changes: chatListKeys(useCurrentUser()?.id),
      mutationKey: chatChangeKey,
      store: offerUndo,
      ifFailed: ({ id }) => `Could not update ${nameOf(id)}.`,
      textOf: ({ title }) => title,
      ...options,
    },
  );
}

/** Moves several chats, or sets their status. All lists show that at once. */
export const useChatBatch = () =>
  useSave(
    (data: ChatBatch) => {
      const { session_ids, ...to } = data;
      const call = fileChats({ url: `${sessions}/batch`, method: 'POST', data });
      const parts = session_ids.flatMap((id) => Object.keys(to).map((field) => `${id}/${field}`));
      return setting({ ...call, about: sessions }, parts);
    },
    {
      // Each chat may also be changed alone.
      scope: sessions,
      changes: chatListKeys(useCurrentUser()?.id),
      mutationKey: chatChangeKey,
      store: offerUndo,
      ifFailed: 'Could not move or update chats.',
    },
  );

export const useUndoChatBatch = () =>
  useSave(
    (batch: string) =>
      request({ url: serverPath`/api/v1/ai/chat/batches/${batch}/undo`, method: 'POST' }),
    // Only the server knows what it has undone, so refetch everything.
    {
      changes: [[]],
      waitsForReads: false,
      ifFailed: 'Could not undo the last change of your chats.',
    },
  );
