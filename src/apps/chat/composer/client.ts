import { apiRequest } from '#/api/apiRequest.ts';
import { useWrite } from '#/api/appData.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { chatQueryKeys, chatSessionPath } from '../client.ts';

export function useReopenChat(chat: string) {
  const user = useCurrentUser()?.id;
  return useWrite(
    () => apiRequest({ url: chatSessionPath(chat), method: 'PATCH', data: { status: 'done' } }),
    { changes: [chatQueryKeys.conversations(user), chatQueryKeys.searches(user)] },
  );
}
