import { skipToken, useQuery } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import type { ApiRequestConfig } from '#/api/apiRequest.ts';
import { requestData } from '#/api/appData.ts';
import { saysAll } from '#/api/lostAnswers.ts';
import { followUpPath, getFollowUp } from '../shared/followUp.ts';
import {
  type ChatFollowUp,
  type FollowUpAction,
  type FollowUpFields,
  type FollowUpPreview,
  type FollowUpSchedule,
  pickFollowUpFields,
} from './records.ts';

export function saveFollowUp(chat: string, fields: FollowUpFields, expected_revision: number) {
  const edited = pickFollowUpFields(fields);
  const data = { ...edited, expected_revision };
  return answerTo({ url: followUpPath(chat), method: 'PUT', data }, chat, (now) =>
    saysAll(now, edited),
  );
}

export function deleteFollowUp(chat: string, expected_revision: number) {
  const params = { expected_revision };
  return answerTo(
    { url: followUpPath(chat), method: 'DELETE', params },
    chat,
    ({ status }) => status === 'deleted',
  );
}

export function runFollowUpAction(chat: string, action: FollowUpAction, expected_revision: number) {
  const data = { action, expected_revision };
  const isDone = ({ status, revision }: ChatFollowUp) => {
    if (action === 'pause') return status === 'paused';
    if (action === 'resume') return status === 'active';
    return revision > expected_revision;
  };
  return answerTo({ url: `${followUpPath(chat)}/actions`, method: 'POST', data }, chat, isDone);
}

/** Sent again after a lost answer, a run would be skipped twice: so the follow-up is looked at first. */
async function answerTo(
  request: ApiRequestConfig,
  chat: string,
  isDone: (now: ChatFollowUp) => boolean,
): Promise<ChatFollowUp> {
  try {
    return await requestData(request);
  } catch (failure) {
    const wasRefused = failure instanceof ApiError && failure.status < 500;
    const now = wasRefused ? null : await getFollowUp(chat).catch(() => null);
    if (now && isDone(now)) return now;
    throw failure;
  }
}

/** The next runs of a schedule, calculated by the server. Without a schedule, nothing is requested. */
export function useFollowUpPreview(schedule: FollowUpSchedule | undefined) {
  const url = '/api/v1/ai/chat/follow-ups/preview';
  return useQuery({
    queryKey: ['followup-preview', schedule],
    queryFn: schedule
      ? ({ signal }) =>
          requestData<FollowUpPreview>({ url, method: 'POST', data: schedule, signal })
      : skipToken,
    staleTime: 30_000,
    retry: false,
  });
}
