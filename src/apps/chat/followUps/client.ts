import { skipToken, useQuery } from '@tanstack/react-query';
import { requestData } from '#/api/appData.ts';
import { act, request } from '#/api/calls.ts';
import { followUpPath } from '../shared/followUp.ts';
import {
  type ChatFollowUp,
  type FollowUpAction,
  type FollowUpFields,
  type FollowUpPreview,
  type FollowUpSchedule,
  pickFollowUpFields,
} from './records.ts';

/** The server refuses whatever is based on an older revision. */
function basedOn(chat: string, revision: number) {
  const url = followUpPath(chat);
  return { url, read: url, from: { revision } };
}

export function saveFollowUp(chat: string, fields: FollowUpFields, expected_revision: number) {
  const to = pickFollowUpFields(fields);
  const data = { ...to, expected_revision };
  return act<ChatFollowUp>({ ...basedOn(chat, expected_revision), method: 'PUT', data, to });
}

export function deleteFollowUp(chat: string, expected_revision: number) {
  const url = `${followUpPath(chat)}?expected_revision=${expected_revision}`;
  const to = { status: 'deleted' };
  return act<ChatFollowUp>({ ...basedOn(chat, expected_revision), method: 'DELETE', url, to });
}

export function runFollowUpAction(chat: string, action: FollowUpAction, expected_revision: number) {
  const url = `${followUpPath(chat)}/actions`;
  const data = { action, expected_revision };
  // Nothing in the follow-up tells whether these were done: a due run changes it too.
  if (action === 'skip' || action === 'retry') {
    return request<ChatFollowUp>({ url, method: 'POST', data });
  }
  const to = { status: action === 'pause' ? 'paused' : 'active' };
  return act<ChatFollowUp>({ ...basedOn(chat, expected_revision), url, data, to });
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
