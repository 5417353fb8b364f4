/*
 * Sets up the form for a follow-up's editable fields, filled from the one that was opened.
 */
import { useForm } from '#/ui/fields/useForm.ts';
import { type ChatFollowUp, type FollowUpFields, pickFollowUpFields } from './records.ts';

export type FollowUpForm = ReturnType<typeof useFollowUpForm>;

export const useFollowUpForm = (opened: ChatFollowUp | null | undefined) =>
  useForm<FollowUpFields>(pickFollowUpFields(opened ?? none), {
    keptAs: `follow-up:${opened?.id}`,
    texts: ['instructions', 'condition'],
  });

/**
 * With no follow-up, each field starts as undefined.
 */
const none = {} as FollowUpFields;
