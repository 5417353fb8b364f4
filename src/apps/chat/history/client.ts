import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { recordSender, request } from '#/api/calls.ts';
import { isSame } from '#/api/isSame.ts';
import { requestLongData } from '#/api/longAnswer.ts';
import { type Edit, pick } from '#/api/merging.ts';
import { attempt, leftOf, sender, setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { getAccessToken, useCurrentUser, userIdOf } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SaveOptions, useSave } from '#/api/useSave.ts';
import {
  type ChatBatch,
  type ChatChange,
  type ChatPatch,
  chatChangeKey,
  chatQueryKeys,
  chatSessionPath,
  keepChange,
  listChats,
  sessions,
  type Undoable,
  useChatName,
  useShownChats,
} from '../client.ts';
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

/** What a change sets, as each chat has it. Whether an open one works, waits or is done, nobody has set. */
const setIn = (chats: ChatSession[], change: ChatPatch): Record<string, ChatPatch> =>
  Object.fromEntries(
    chats.map((chat) => {
      const { id, status } = chat;
      const set = { ...chat, status: isOpenChat(chat) ? 'done' : status };
      return [id, pick(set, Object.keys(change))];
    }),
  );

const readSetIn = async (change: ChatPatch) =>
  setIn(await listChats(userIdOf(getAccessToken()) ?? ''), change);

const patchChat = recordSender(
  'chat/patch',
  ({ id, from }: Edit<ChatPatch> & { id: string }) => ({
    read: async () => (await readSetIn(from))[id],
    put: (data) => ({ url: chatSessionPath(id), method: 'PATCH', data }),
    texts: ['title'],
    setsFields: true,
  }),
  { aboutOf: ({ id }) => chatSessionPath(id) },
);

/** Changes one chat. All lists show the change at once. */
export function useChatPatch(options?: SaveOptions<ChatChange, Undoable>) {
  const shownChats = useShownChats();
  const nameOf = useChatName();
  return useSave<ChatChange, Undoable>(
    ({ id, ...to }) => patchChat({ id, from: setIn(shownChats(), to)[id] ?? {}, to }),
    {
      scope: sessions,
      changes: chatListKeys(useCurrentUser()?.id),
      mutationKey: chatChangeKey,
      store: keepChange,
      ifFailed: ({ id }) => `Could not update ${nameOf(id)}.`,
      textOf: ({ title }) => title,
      ...options,
    },
  );
}

interface Filing {
  url: string;
  method: 'PATCH' | 'POST';
  /** Earlier versions have left changes of one chat on devices too. */
  data: ChatBatch | ChatPatch;
  /** What it sets, as each listed chat had it before. */
  before?: Partial<Record<string, ChatPatch>>;
}

const fileChats = sender('chat/file', async ({ data, before = {}, ...request }: Filing, memory) => {
  if (!('session_ids' in data)) return attempt<Undoable>(memory, { ...request, data });
  const { session_ids, ...to } = data;
  const now = memory.isFurther ? await readSetIn(to) : before;
  // What was set since, here or elsewhere, stays as it is.
  const isLeft = (id: string) =>
    leftOf(to, memory, `${id}/`) && isSame(now[id], before[id] ?? now[id]);
  const left = session_ids.filter(isLeft);
  if (left.length === 0) return {};
  return attempt<Undoable>(memory, { ...request, data: { ...to, session_ids: left } });
});

/** Moves several chats, or sets their status. All lists show that at once. */
export function useChatBatch() {
  const shownChats = useShownChats();
  return useSave<ChatBatch, Undoable>(
    (data) => {
      const { session_ids, ...to } = data;
      const before = pick(setIn(shownChats(), to), session_ids);
      const call = fileChats({ url: `${sessions}/batch`, method: 'POST', data, before });
      const parts = session_ids.flatMap((id) => Object.keys(to).map((field) => `${id}/${field}`));
      return setting({ ...call, about: sessions }, parts);
    },
    {
      // Each chat may also be changed alone.
      scope: sessions,
      changes: chatListKeys(useCurrentUser()?.id),
      mutationKey: chatChangeKey,
      store: keepChange,
      ifFailed: 'Could not move or update chats.',
    },
  );
}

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
