import { skipToken, useQuery } from '@tanstack/react-query';
import { requestData } from '#/api/appData.ts';
import { followUpPath } from '../shared/followUp.ts';
import {
  type ChatFollowUp,
  type FollowUpAction,
  type FollowUpFields,
  type FollowUpPreview,
  type FollowUpSchedule,
  pickFollowUpFields,
} from './records.ts';

export function saveFollowUp(chat: string, fields: FollowUpFields, expected_revision: number) {
  const data = { ...pickFollowUpFields(fields), expected_revision };
  return requestData<ChatFollowUp>({ url: followUpPath(chat), method: 'PUT', data });
}

export function deleteFollowUp(chat: string, expected_revision: number) {
  const params = { expected_revision };
  return requestData<ChatFollowUp>({ url: followUpPath(chat), method: 'DELETE', params });
}

export function runFollowUpAction(chat: string, action: FollowUpAction, expected_revision: number) {
  const data = { action, expected_revision };
  return requestData<ChatFollowUp>({ url: `${followUpPath(chat)}/actions`, method: 'POST', data });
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
