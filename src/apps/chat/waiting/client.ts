/*
 * Reads a chat's queued messages and sends the changes to them. A query polls the line; the other
 * functions each build their request with `call`. Locking, unlocking, changing and deleting are
 * repeated if no answer comes. Adding, steering and sending now go out once, so their caller has
 * to find out what became of a request without an answer.
 */
import { useQuery } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { requestData } from '#/api/appData.ts';
import { repeatIfUnanswered } from '#/api/senders.ts';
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
  // The interval polls whether or not the data is stale; `staleTime` matters when the chat is
  // opened again. A cached line with messages is then read anew, while an empty one counts as
  // fresh for five minutes. A failed read isn't retried but waits for the next interval.
  return useQuery({
    ...userQuery(
      (user) => chatQueryKeys.waiting(user, chat),
      ({ signal }, user) => listWaitingMessages(user, chat ?? '', signal),
      Boolean(chat),
    ),
    // Most messages that were queued when the user left the chat have been answered since.
    staleTime: ({ state }) => (state.data?.length ? 0 : 300_000),
    refetchInterval: pending ? 1500 : 5000,
    retry: false,
  });
}

export async function listWaitingMessages(user: string, chat: string, signal = inTime()) {
  // `signal` comes after the spread, so a query's own signal replaces the one from `call`.
  const request = { ...call(user, chat, 'GET', '/waiting'), signal };
  return (await requestData<{ messages: WaitingMessage[] }>(request)).messages;
}

/**
 * Not repeated without an answer: the first request may have arrived, and the message would be
 * queued twice.
 */
export const addWaitingMessage = (user: string, chat: string, data: MessageBody) =>
  apiRequest({ ...call(user, chat, 'POST', '/waiting'), data });

/** The running reply reads this message at once. */
export const steerChatReply = (user: string, chat: string, data: MessageBody) =>
  apiRequest({ ...call(user, chat, 'POST', '/steer'), data });

/** Locks a message, so that it isn't answered while it is being edited. */
export const beginWaitingMessageEdit = (user: string, chat: string, id: string) =>
  repeatIfUnanswered(() =>
    requestData<WaitingMessage>(call(user, chat, 'POST', serverPath`/waiting/${id}/edit`)),
  );

/** Also works while the page is being closed. */
export const endWaitingMessageEdit = (user: string, chat: string, id: string) =>
  repeatIfUnanswered(() =>
    apiRequest({ ...call(user, chat, 'DELETE', serverPath`/waiting/${id}/edit`), keepalive: true }),
  );

/** Releases the lock as well. */
export const updateWaitingMessage = (user: string, chat: string, id: string, content: string) =>
  repeatIfUnanswered(() =>
    apiRequest({ ...call(user, chat, 'PATCH', serverPath`/waiting/${id}`), data: { content } }),
  );

export const deleteWaitingMessage = (user: string, chat: string, id: string) =>
  repeatIfUnanswered(() => apiRequest(call(user, chat, 'DELETE', serverPath`/waiting/${id}`)));

export const sendWaitingMessageNow = (user: string, chat: string, id: string) =>
  apiRequest(call(user, chat, 'POST', serverPath`/waiting/${id}/send`));

/**
 * Repeated requests call this inside their callback, so each attempt gets a new signal and not one
 * that may already have fired.
 */
const call = (user: string, chat: string, method: ApiRequestConfig['method'], path: string) => ({
  url: chatSessionPath(chat) + path,
  method,
  headers: userIdHeader(user),
  signal: inTime(),
});
