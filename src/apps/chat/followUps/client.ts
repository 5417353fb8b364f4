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

// The server refuses whatever is based on an older revision.

export function saveFollowUp(chat: string, fields: FollowUpFields, expected_revision: number) {
  const to = pickFollowUpFields(fields);
  return actOn(chat, expected_revision, to, { method: 'PUT', data: { ...to, expected_revision } });
}

export const deleteFollowUp = (chat: string, expected_revision: number) =>
  actOn(
    chat,
    expected_revision,
    { status: 'deleted' },
    {
      url: `${followUpPath(chat)}?expected_revision=${expected_revision}`,
      method: 'DELETE',
    },
  );

export function runFollowUpAction(chat: string, action: FollowUpAction, expected_revision: number) {
  const url = `${followUpPath(chat)}/actions`;
  const data = { action, expected_revision };
  if (action === 'pause' || action === 'resume') {
    const status = action === 'pause' ? 'paused' : 'active';
    return actOn(chat, expected_revision, { status }, { url, data });
  }
  // Nothing in the follow-up tells whether this was done: a due run changes it too.
  return request<ChatFollowUp>({ url, method: 'POST', data });
}

const actOn = (
  chat: string,
  revision: number,
  to: Partial<ChatFollowUp>,
  sent: Partial<Pick<Parameters<typeof act>[0], 'url' | 'method' | 'data'>>,
) => {
  const url = followUpPath(chat);
  return act<ChatFollowUp>({ url, read: url, from: { revision }, to, ...sent });
};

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
