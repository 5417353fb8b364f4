import { keepPreviousData, useQuery } from '@tanstack/react-query';
import type { ApiRequestConfig } from '#/api/apiRequest.ts';
import { mergeIntoNewest, request } from '#/api/calls.ts';
import { isSame } from '#/api/isSame.ts';
import { requestLongData } from '#/api/longAnswer.ts';
import { type Edit, pick } from '#/api/merging.ts';
import { attempt, changeSender, leftOf, type Memory, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { getAccessToken, useCurrentUser, userIdOf } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SaveOptions, useSave } from '#/api/useSave.ts';
import {
  type ChatBatch,
  type ChatChange,
  type ChatPatch,
  chatQueryKeys,
  chatSessionPath,
  listChats,
  type SetInChats,
  sessions,
  useChatName,
  useShownChats,
} from '../client.ts';
import { setModel } from '../models/client.ts';
import { chatListKeys } from '../projects/useChatProjects.ts';
import { type ChatSession, isOpenChat } from '../records.ts';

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

export const chatChangeEvent = 'chat-change';

export type Undoable = { batch_id?: string };

/** For changes that may hide a chat by surprise: not for renaming, pinning and settling. */
export function offerUndo({ batch_id }: Undoable, { project_id, status }: ChatPatch): void {
  if (!batch_id || (project_id === undefined && (!status || status === 'settled'))) return;
  window.dispatchEvent(new CustomEvent(chatChangeEvent, { detail: batch_id }));
}

/**
 * The same fields as these chats have them. Whether an open one works, waits or is done, nobody has set, and the
 * server may have trimmed a title.
 */
const setIn = (chats: ChatSession[], fields: SetInChats): SetInChats =>
  Object.fromEntries(
    Object.entries(fields).map(([id, set]) => {
      const chat = chats.find((one) => one.id === id);
      const now = chat && {
        ...chat,
        title: chat.title.trim(),
        status: isOpenChat(chat) ? 'done' : chat.status,
      };
      return [id, pick<ChatPatch>(now ?? {}, Object.keys(set))];
    }),
  );

type SetChats = Edit<SetInChats> & { chat?: string | undefined };

/** Sets the same in several chats, or in this `chat` alone. */
async function sendSet({ chat, from, to }: SetChats, memory: Memory): Promise<Undoable> {
  const [data = {}] = Object.values(to);
  const readChats = () => listChats(userIdOf(getAccessToken()) ?? '');
  if (chat) {
    const record = {
      read: async () => {
        const chats = await readChats();
        return chats.some(({ id }) => id === chat) ? setIn(chats, from) : undefined;
      },
      put: ({ [chat]: set = data }: SetInChats) => {
        const patch = { url: chatSessionPath(chat), method: 'PATCH', data: set } as const;
        return attempt<Undoable>(memory, 'model_id' in set ? setModel(chat, set) : patch);
      },
      // Whoever has typed a title is shown one from elsewhere.
      texts: 'title' in data ? [chat] : [],
      setsFields: true,
    };
    return mergeIntoNewest(record, { from, to }, memory);
  }
  const now = memory.isFurther ? setIn(await readChats(), from) : from;
  // What was set since, here or elsewhere, stays as it is. The others still get their change.
  const session_ids = Object.keys(to).filter(
    (id) => leftOf(data, memory, `${id}/`) && isSame(now[id], from[id]),
  );
  if (session_ids.length === 0) return {};
  const batch = { session_ids, ...data };
  return attempt(memory, { url: `${sessions}/batch`, method: 'POST', data: batch });
}

const fileChats = changeSender('chat/set', sendSet, { aboutOf: () => sessions });

// Earlier versions have left such changes on devices.
sender('chat/file', (sent: ApiRequestConfig, memory) => attempt(memory, sent));
sender('chat/patch', ({ id, from, to }: Edit<ChatPatch> & { id: string }, memory) =>
  sendSet({ chat: id, from: { [id]: from }, to: { [id]: to } }, memory),
);

function useChatChange<Change extends ChatChange | ChatBatch>(
  options?: SaveOptions<Change, Undoable>,
) {
  const shownChats = useShownChats();
  const nameOf = useChatName();
  return useSave<Change, Undoable>(
    (change) => {
      const { id, session_ids = [id ?? ''], ...set }: Partial<ChatChange & ChatBatch> = change;
      const to = Object.fromEntries(session_ids.map((chat) => [chat, set]));
      const from = setIn(shownChats(), to);
      return fileChats({ chat: id, from, to });
    },
    {
      changes: chatListKeys(useCurrentUser()?.id),
      store: offerUndo,
      ifFailed: (change) =>
        'id' in change
          ? `Could not update ${nameOf(change.id)}.`
          : 'Could not move or update chats.',
      textOf: ({ title }: ChatPatch) => title,
      ...options,
    },
  );
}

/** Changes one chat. All lists show the change at once. */
export const useChatPatch = useChatChange<ChatChange>;

/** Moves several chats, or sets their status. All lists show that at once. */
export const useChatBatch = useChatChange<ChatBatch>;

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
