/*
 * Reads the available models and stores a chat's model and thinking level. `setModel` only
 * describes the request, and `setChatSessionModel` sends it.
 */
import { useQuery } from '@tanstack/react-query';
import { requestData } from '#/api/appData.ts';
import { listChatModels, type ModelChoice } from '#/api/chatModels.ts';
import { chatSessionPath, inTime } from '../client.ts';
import type { ChatSession } from '../records.ts';

/** Kept up to date, so that open screens show changes by the operator. */
export function useChatModels() {
  return useQuery({
    queryKey: ['chat-models'],
    // The signal lets the query cancel a request that is no longer needed.
    queryFn: async ({ signal }) => (await listChatModels(false, signal)).data,
    refetchInterval: 3000,
  });
}

export const setModel = (chat: string, data: Partial<ModelChoice>) => ({
  url: `${chatSessionPath(chat)}/model`,
  method: 'PUT' as const,
  data,
});

/**
 * `inTime()` is called anew for each request, so no two share a signal.
 */
export const setChatSessionModel = (chat: string, choice: ModelChoice) =>
  requestData<ChatSession>({ ...setModel(chat, choice), signal: inTime() });
