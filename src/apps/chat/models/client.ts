import { useQuery } from '@tanstack/react-query';
import { requestData } from '#/api/appData.ts';
import { request } from '#/api/calls.ts';
import { listChatModels, type ModelChoice } from '#/api/chatModels.ts';
import { drawnAs } from '#/api/senders.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { useSave } from '#/api/useSave.ts';
import { chatQueryKeys, chatSessionPath, inTime, useChatName } from '../client.ts';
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

export function useSetChatModel() {
  const user = useCurrentUser()?.id;
  const nameOf = useChatName();
  return useSave(
    ({ chat, choice }: { chat: string; choice: ModelChoice }) =>
      drawnAs(request(setModel(chat, choice)), chatSessionPath(chat), choice),
    {
      changes: [chatQueryKeys.conversations(user), ['chat-events', user]],
      waitsForReads: false,
      ifFailed: ({ chat }) => `Unable to change the model of ${nameOf(chat)}.`,
    },
  );
}
