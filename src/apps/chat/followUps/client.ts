import { skipToken, useQuery } from '@tanstack/react-query';
import { refuseForGood } from '#/api/ApiError.ts';
import { readData, requestData } from '#/api/appData.ts';
import { isAlike } from '#/api/recognition.ts';
import {
  askBeforeRepeating,
  attempt,
  lastSeen,
  type SaveRequest,
  sender,
  setting,
} from '#/api/senders.ts';
import { followUpPath } from '../shared/followUp.ts';
import {
  type ChatFollowUp,
  type FollowUpAction,
  type FollowUpFields,
  type FollowUpPreview,
  type FollowUpSchedule,
  pickFollowUpFields,
} from './records.ts';

/** New settings, or one of the actions. */
export type FollowUpStep = FollowUpFields | FollowUpAction | 'delete';

/** What a step sets, if the follow-up shows it. */
export function outcomeOf(step: FollowUpStep): Partial<ChatFollowUp> | undefined {
  if (typeof step === 'object') return pickFollowUpFields(step);
  if (step === 'pause') return { status: 'paused' };
  if (step === 'resume') return { status: 'active' };
  return step === 'delete' ? { status: 'deleted' } : undefined;
}

/** `revision` is the one that the user saw: the server refuses whatever is based on an older one. */
export function changeFollowUp(chat: string, change: FollowUpStep, revision: number) {
  const step = typeof change === 'string' ? change : pickFollowUpFields(change);
  const to = outcomeOf(step);
  const call = sendStep({ url: followUpPath(chat), step, revision });
  return to ? setting(call, Object.keys(to)) : call;
}

const sendStep = sender(
  'chat/follow-up',
  async (sent: { url: string; step: FollowUpStep; revision: number }, memory) => {
    const { url, step } = sent;
    const { revision: expected_revision } = lastSeen(sent, memory);
    if (memory.unanswered) {
      const to = outcomeOf(step);
      // A run that was skipped or tried again doesn't show: a due run changes the follow-up too.
      const now = to && (await readData<ChatFollowUp>(url));
      if (now && isAlike(now, to)) return now;
      if (now?.revision !== expected_revision) askBeforeRepeating(memory);
    }
    const request = requestFor(url, step, expected_revision);
    return attempt<ChatFollowUp>(memory, request).catch(refuseForGood);
  },
);

function requestFor(url: string, step: FollowUpStep, expected_revision: number): SaveRequest {
  if (step === 'delete') return { url, method: 'DELETE', params: { expected_revision } };
  if (typeof step === 'string') {
    return { url: `${url}/actions`, method: 'POST', data: { action: step, expected_revision } };
  }
  return { url, method: 'PUT', data: { ...step, expected_revision } };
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
