import { useQuery } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { requestData } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import {
  chatQueryKeys,
  chatSessionPath,
  inTime,
  type MessageBody,
  userIdHeader,
} from '../client.ts';
import type { WaitingMessage } from './records.ts';

export function useWaitingMessages(chat: string | null, pending: boolean) {
  return useQuery({
    ...userQuery(
      (user) => chatQueryKeys.waiting(user, chat),
      ({ signal }, user) => listWaitingMessages(user, chat ?? '', signal),
      Boolean(chat),
    ),
    // What waited when the chat was left has mostly been answered since.
    staleTime: ({ state }) => (state.data?.length ? 0 : 300_000),
    refetchInterval: pending ? 1500 : 5000,
    retry: false,
  });
}

export async function listWaitingMessages(user: string, chat: string, signal = inTime()) {
  const request = { ...call(user, chat, 'GET', '/waiting'), signal };
  return (await requestData<{ messages: WaitingMessage[] }>(request)).messages;
}

export const addWaitingMessage = (user: string, chat: string, data: MessageBody) =>
  apiRequest({ ...call(user, chat, 'POST', '/waiting'), data });

/** The running reply reads this message at once. */
export const steerChatReply = (user: string, chat: string, data: MessageBody) =>
  apiRequest({ ...call(user, chat, 'POST', '/steer'), data });

/** Takes the lock that keeps a message from being answered. */
export const beginWaitingMessageEdit = (user: string, chat: string, id: string) =>
  requestData<WaitingMessage>(call(user, chat, 'POST', serverPath`/waiting/${id}/edit`));

/** Also arrives from a page that is being closed. */
export const endWaitingMessageEdit = (user: string, chat: string, id: string) =>
  apiRequest({ ...call(user, chat, 'DELETE', serverPath`/waiting/${id}/edit`), keepalive: true });

/** Gives the lock back as well. */
export const updateWaitingMessage = (user: string, chat: string, id: string, content: string) =>
  apiRequest({ ...call(user, chat, 'PATCH', serverPath`/waiting/${id}`), data: { content } });

export const deleteWaitingMessage = (user: string, chat: string, id: string) =>
  apiRequest(call(user, chat, 'DELETE', serverPath`/waiting/${id}`));

export const sendWaitingMessageNow = (user: string, chat: string, id: string) =>
  apiRequest(call(user, chat, 'POST', serverPath`/waiting/${id}/send`));

const call = (user: string, chat: string, method: ApiRequestConfig['method'], path: string) => ({
  url: chatSessionPath(chat) + path,
  method,
  headers: userIdHeader(user),
  signal: inTime(),
});
