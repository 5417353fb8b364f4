/*
 * Joins the stored follow-up of a chat with the changes that the user sends to it. The returned
 * actions all go through `perform`, which sends one step with the revision it is based on, and
 * then records a feedback text and, where possible, what an undo needs. Steps that still wait for
 * the network are laid over the stored state, so the screen shows their expected result. The chat
 * may change while the hook stays mounted, so results and failures are matched to the chat they
 * were sent for.
 */
import { useMutationState } from '@tanstack/react-query';
import { useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import type { Save } from '#/api/saves.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { useSave } from '#/api/useSave.ts';
import { hasWaited, useIsBusy } from '#/api/waiting.ts';
import { chatQueryKeys } from '../client.ts';
import { followUpQueryKeys, useFollowUpAndRuns } from '../shared/followUp.ts';
import { changeFollowUp, type FollowUpStep, outcomeOf } from './client.ts';
import {
  type ChatFollowUp,
  type FollowUpAction,
  type FollowUpFields,
  followUpErrorText,
} from './records.ts';

/**
 * Carries its own chat, since the hook may already show another one when the answer arrives.
 */
interface SentStep {
  chat: string;
  step: FollowUpStep;
  revision: number;
}

/** The result of the last action in one chat. */
interface Outcome {
  chat: string | undefined;
  feedback?: string | undefined;
  /**
   * `before` is what to go back to, and `after` has the revision that the undo must be based on.
   */
  undo?: { before: ChatFollowUp; after: ChatFollowUp; action: string } | undefined;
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

/** A chat's follow-up and its actions, one at a time. Each action resolves to the new state, or to nothing if it failed. */
export function useFollowUpController(chat: string | undefined, enabled: boolean) {
  const user = useCurrentUser()?.id;
  const { followup: stored, item, runs } = useFollowUpAndRuns(chat, enabled);
  const [outcome, setOutcome] = useState<Outcome>({ chat });
  // Set while rendering, so that React renders again at once and the last chat's feedback never
  // appears in the new one.
  if (outcome.chat !== chat) setOutcome({ chat });
  /** It isn't shown in another chat that the user has moved on to. */
  const tell = (news: Omit<Outcome, 'chat'>) =>
    setOutcome((last) => (last.chat === chat ? { chat, ...news } : last));

  const { events, activity } = chatQueryKeys;
  const { followUp } = followUpQueryKeys;
  const mutationKey = followUp(user, chat);
  const saving = useSave(
    ({ chat, step, revision }: SentStep) => changeFollowUp(chat, step, revision),
    {
      mutationKey,
      changes: [followUp, followUpQueryKeys.runs, events, activity].map((key) => key(user, chat)),
      waitsForReads: false,
      // Stored under the chat that was sent, which may differ from the current one.
      store: (after, sent, cache) => cache.setQueryData(followUp(user, sent.chat), after),
      ifFailed: 'Could not update the follow-up.',
      // A step is either the edited fields or the name of an action, which has no text.
      textOf: ({ step }) => (typeof step === 'object' ? step.instructions : undefined),
      reasonOf: followUpErrorText,
    },
  );
  const isOfThis = saving.variables?.chat === chat;
  const failure = useFailureText(
    saving,
    'Could not update the follow-up. Please try again.',
    isOfThis,
  );
  // A save that was sent for another chat doesn't block the actions of this one.
  const busy = useIsBusy(isOfThis && saving);
  // Also of an earlier visit. Until a step waits for the network, its dialog is still open.
  const waiting = useMutationState({
    filters: { mutationKey, status: 'pending', predicate: (save) => hasWaited(save as Save) },
    select: ({ state }) => outcomeOf((state.variables as SentStep).step),
  });
  // Merged into a new object, so the cached one stays unchanged. Where several steps set the same
  // field, the last one wins.
  const followup: typeof stored =
    waiting.length > 0 ? stored && Object.assign({}, stored, ...waiting) : stored;

  const perform = async (
    action: keyof typeof feedbackTexts,
    step: FollowUpStep,
    revision: number,
  ) => {
    if (!chat || busy) return;
    try {
      const after = await saving.mutateAsync({ chat, step, revision });
      // These offer no undo. For `restore`, this keeps an undo from being undone in turn.
      const isFinal = action === 'skip' || action === 'retry' || action === 'restore';
      // `stored` is still the state from the render in which the action began, without the waiting
      // steps.
      const undo = stored && !isFinal ? { before: stored, after, action } : undefined;
      tell({ feedback: feedbackTexts[action], undo });
      return after;
    } catch {
      // It is in `error`.
    }
  };

  const { feedback, undo } = outcome;
  const restore = async ({ before, after, action }: NonNullable<typeof undo>) => {
    const wasPaused = before.status === 'paused';
    const setStatus = ({ revision }: ChatFollowUp) =>
      perform('restore', wasPaused ? 'pause' : 'resume', revision);
    // A status change is undone by its opposite alone, without sending the fields again.
    if (action === 'pause' || action === 'resume') return setStatus(after);
    const saved = await perform('restore', before, after.revision);
    // Sending the old state may make the follow-up active. If it was paused before, it needs a
    // second step, based on the revision that the first one returned.
    if (wasPaused && saved?.status === 'active') await setStatus(saved);
  };
  return {
    followup,
    item,
    runs,
    busy,
    error: isOfThis ? failure : undefined,
    feedback,
    undo,
    dismissError: saving.reset,
    dismissFeedback: () => tell({}),
    // A form can pass the revision its changes are based on, which may be older than the latest.
    save: (fields: FollowUpFields, revision = followup?.revision ?? 0) =>
      perform('save', fields, revision),
    act: async (action: FollowUpAction) => followup && perform(action, action, followup.revision),
    remove: async () => followup && perform('delete', 'delete', followup.revision),
    restore: async () => undo && restore(undo),
  };
}
