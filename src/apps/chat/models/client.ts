import { useQuery } from '@tanstack/react-query';
import { requestData } from '#/api/appData.ts';
import { recordSender } from '#/api/calls.ts';
import { listChatModels, type ModelChoice } from '#/api/chatModels.ts';
import { type Edit, pick } from '#/api/merging.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { useSave } from '#/api/useSave.ts';
import {
  chatQueryKeys,
  chatSessionPath,
  inTime,
  readChatsNow,
  useChatName,
  useShownChat,
} from '../client.ts';
import type { ChatSession } from '../records.ts';

/** Kept up to date, so that open screens show changes by the operator. */
export function useChatModels() {
  return useQuery({
    queryKey: ['chat-models'],
    queryFn: async ({ signal }) => (await listChatModels(false, signal)).data,
    refetchInterval: 3000,
  });
}

const setModel = (chat: string, data: ModelChoice) => ({
  url: `${chatSessionPath(chat)}/model`,
  method: 'PUT' as const,
  data,
});

export const setChatSessionModel = (chat: string, choice: ModelChoice) =>
  requestData<ChatSession>({ ...setModel(chat, choice), signal: inTime() });

const choiceFields = ['model_id', 'thinking'] as const;

const changeModel = recordSender(
  'chat/model',
  ({ id }: Edit<Partial<ModelChoice>> & { id: string }) => ({
    read: async () => (await readChatsNow(choiceFields)).get(id),
    put: (choice) => setModel(id, choice),
    setsFields: true,
  }),
  { aboutOf: ({ id }) => `${chatSessionPath(id)}/model` },
);

export function useSetChatModel() {
  const user = useCurrentUser()?.id;
  const chats = chatQueryKeys.conversations(user);
  const shown = useShownChat();
  const nameOf = useChatName();
  return useSave<{ chat: string; choice: ModelChoice }, ChatSession>(
    ({ chat: id, choice: to }) =>
      changeModel({ id, from: pick(shown(id) ?? {}, choiceFields), to }),
    {
      changes: [chats, ['chat-events', user]],
      store: (changed, _sent, cache) =>
        cache.setQueriesData<ChatSession[]>({ queryKey: chats }, (listed) =>
          listed?.map((chat) => (chat.id === changed.id ? changed : chat)),
        ),
      waitsForReads: false,
      ifFailed: ({ chat }) => `Unable to change the model of ${nameOf(chat)}.`,
    },
  );
}
