import { useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { useIsShown } from '#/api/appData.ts';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser, useCurrentUser } from '#/api/tokens.ts';
import { useStableCallback } from '#/ui/kit/useStableCallback.ts';
import { chatQueryKeys } from '../client.ts';
import { followUpQueryKeys, getFollowUp, useFollowUpAndRuns } from '../shared/followUp.ts';
import { deleteFollowUp, runFollowUpAction, saveFollowUp } from './client.ts';
import {
  type ChatFollowUp,
  type FollowUpAction,
  type FollowUpFields,
  followUpErrorText,
} from './records.ts';

export interface FollowUpUndo {
  before: ChatFollowUp;
  after: ChatFollowUp;
  action: 'save' | 'delete' | 'pause' | 'resume';
}

/** The result of the last action in one chat. */
interface Outcome {
  chat: string | undefined;
  error?: string;
  feedback?: string | undefined;
  undo?: FollowUpUndo | undefined;
}

const feedbackTexts = {
  save: 'Follow-up saved',
  delete: 'Follow-up deleted. Past runs are kept.',
  pause: 'Follow-up paused',
  resume: 'Follow-up resumed',
  skip: 'Next run skipped',
  retry: 'Retry queued in this chat',
  restore: 'Follow-up restored',
};

export type FollowUpController = ReturnType<typeof useFollowUpController>;

/** A chat's follow-up and its actions, one at a time. Each action resolves to whether it succeeded. */
export function useFollowUpController(chat: string | undefined, enabled: boolean) {
  const cache = useQueryClient();
  const user = useCurrentUser()?.id;
  const { followup, item, runs } = useFollowUpAndRuns(chat, enabled);
  const [busy, setBusy] = useState(false);
  const isUnderWay = useRef(false);
  const [outcome, setOutcome] = useState<Outcome>({ chat });
  if (outcome.chat !== chat) setOutcome({ chat });
  const isShown = useIsShown();
  const shownChat = useStableCallback(() => chat);
  /** It isn't shown in another chat that the user has moved on to. */
  const tell = (news: Partial<Outcome>) =>
    setOutcome((last) => (last.chat === chat ? { ...last, ...news } : last));

  const refresh = () => {
    const { events, activity } = chatQueryKeys;
    for (const key of [followUpQueryKeys.followUp, followUpQueryKeys.runs, events, activity]) {
      void cache.invalidateQueries({ queryKey: key(user, chat) });
    }
  };

  const perform = async (
    action: keyof typeof feedbackTexts,
    request: (chat: string) => Promise<ChatFollowUp>,
  ) => {
    if (!chat || isUnderWay.current) return false;
    const isSameUser = rememberUser();
    isUnderWay.current = true;
    setBusy(true);
    tell({ error: '' });
    try {
      const after = await request(chat);
      if (!isSameUser()) return false;
      cache.setQueryData(followUpQueryKeys.followUp(user, chat), after);
      const isFinal = action === 'skip' || action === 'retry' || action === 'restore';
      const undo = followup && !isFinal ? { before: followup, after, action } : undefined;
      tell({ feedback: feedbackTexts[action], undo });
      refresh();
      return true;
    } catch (failure) {
      if (isShown.current && shownChat() === chat) {
        tell({ error: followUpErrorText(failure) });
      } else {
        const message = 'Could not update the follow-up.';
        const retry = () => request(chat);
        const reasonOf = followUpErrorText;
        reportFailedSave({ message, error: failure, retry, isSameUser, reasonOf });
      }
      return false;
    } finally {
      isUnderWay.current = false;
      setBusy(false);
    }
  };

  const { error = '', feedback, undo } = outcome;
  return {
    followup,
    item,
    runs,
    busy,
    error,
    feedback,
    undo,
    setError: (text: string) => tell({ error: text }),
    dismissFeedback: () => tell({ feedback: undefined, undo: undefined }),
    save: (fields: FollowUpFields, revision = followup?.revision ?? 0) =>
      perform('save', (id) => saveFollowUp(id, fields, revision)),
    act: async (action: FollowUpAction) =>
      !!followup && perform(action, (id) => runFollowUpAction(id, action, followup.revision)),
    remove: async () =>
      !!followup && perform('delete', (id) => deleteFollowUp(id, followup.revision)),
    restore: async () => !!undo && perform('restore', (id) => restoreFollowUp(id, undo)),
  };
}

async function restoreFollowUp(chat: string, { before, after, action }: FollowUpUndo) {
  const { revision } = (await getFollowUp(chat)) ?? after;
  if (revision !== after.revision) throw new ApiError('The follow-up has changed.', 409, null);
  const wasPaused = before.status === 'paused';
  if (action === 'pause' || action === 'resume') {
    return runFollowUpAction(chat, wasPaused ? 'pause' : 'resume', revision);
  }
  const saved = await saveFollowUp(chat, before, revision);
  return wasPaused && saved.status !== 'paused'
    ? runFollowUpAction(chat, 'pause', saved.revision)
    : saved;
}
