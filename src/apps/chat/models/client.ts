import { useQuery } from '@tanstack/react-query';
import { requestData, useWrite } from '#/api/appData.ts';
import { listChatModels, type ModelChoice } from '#/api/chatModels.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { chatQueryKeys, chatSessionPath, inTime } from '../client.ts';
import type { ChatSession } from '../records.ts';

/** Kept up to date, so that open screens show changes by the operator. */
export function useChatModels() {
  return useQuery({
    queryKey: ['chat-models'],
    queryFn: async ({ signal }) => (await listChatModels(false, signal)).data,
    refetchInterval: 3000,
  });
}

export const setChatSessionModel = (chat: string, data: ModelChoice) =>
  requestData<ChatSession>({
    url: `${chatSessionPath(chat)}/model`,
    method: 'PUT',
    data,
    signal: inTime(),
  });

export function useSetChatModel() {
  const user = useCurrentUser()?.id;
  const chats = chatQueryKeys.conversations(user);
  return useWrite(
    ({ chat, choice }: { chat: string; choice: ModelChoice }) => setChatSessionModel(chat, choice),
    {
      changes: [chats, ['chat-events', user]],
      store: (changed, _sent, cache) =>
        cache.setQueriesData<ChatSession[]>({ queryKey: chats }, (listed) =>
          listed?.map((chat) => (chat.id === changed.id ? changed : chat)),
        ),
      waitsForReads: false,
    },
  );
}
