/*
 * Reads the follow-up of a chat and its runs with two polled queries. The second depends on the
 * first and is wanted only once a follow-up has been found. User and chat are part of both keys,
 * so the cache keeps their data apart.
 */
import { useQuery } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type ChatFollowUp, isRunUnderWay } from '../followUps/records.ts';
import type { FollowUpRun } from '../records.ts';

export type { ChatFollowUp, FollowUpRun };

type Id = string | undefined;

export const followUpQueryKeys = {
  followUp: (user: Id, chat: Id) => ['chat-followup', user, chat] as const,
  runs: (user: Id, chat: Id) => ['chat-followup-runs', user, chat] as const,
};

export const followUpPath = (chat: string) =>
  serverPath`/api/v1/ai/chat/sessions/${chat}/follow-up`;

export const getFollowUp = (chat: string, signal?: AbortSignal) =>
  readData<ChatFollowUp | null>(followUpPath(chat), signal);

/** The follow-up of a chat, null when it has none, and its runs, newest first. Both are polled. */
export function useFollowUpAndRuns(chat: Id, enabled = true) {
  const isWanted = enabled && Boolean(chat);
  const item = useQuery({
    ...userQuery(
      (user) => followUpQueryKeys.followUp(user, chat),
      ({ signal }) => getFollowUp(chat ?? '', signal),
      isWanted,
    ),
    staleTime: 0,
    refetchInterval: 5000,
    retry: false,
  });
  const runs = useQuery({
    ...userQuery(
      (user) => followUpQueryKeys.runs(user, chat),
      ({ signal }) => readData<FollowUpRun[]>(`${followUpPath(chat ?? '')}/runs`, signal),
      isWanted && Boolean(item.data),
    ),
    staleTime: 0,
    // Asks again after 1.5 seconds while a run is under way, and otherwise after 5, also before
    // there is any data.
    refetchInterval: ({ state }) => (state.data?.some(isRunUnderWay) ? 1500 : 5000),
    retry: false,
  });
  // `followup` is null while loading or after a failed first request too. Callers that must tell
  // these cases apart need `item`.
  return { followup: item.data ?? null, item, runs };
}
