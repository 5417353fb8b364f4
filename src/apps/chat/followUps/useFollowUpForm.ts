import { useEffect, useEffectEvent, useRef } from 'react';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { type ChatFollowUp, type FollowUpFields, pickFollowUpFields } from './records.ts';

export type FollowUpForm = ReturnType<typeof useFollowUpForm>;

/**
 * The user's changes to a follow-up, with the revision that they are based on. They are kept until
 * they are saved or the latest version is requested, which `reloads` counts.
 */
export function useFollowUpForm(opened: ChatFollowUp | null | undefined, reloads: number) {
  const start = { ...pickFollowUpFields(opened ?? none), revision: opened?.revision ?? 0 };
  const { change, ...form } = useDraft(start, opened ? `follow-up:${opened.id}` : undefined);
  const forget = useEffectEvent(form.forget);
  const lastReloads = useRef(reloads);
  useEffect(() => {
    if (lastReloads.current !== reloads) forget();
    lastReloads.current = reloads;
  }, [reloads]);
  return {
    ...form,
    change: (fields: Partial<FollowUpFields>) => change({ ...fields, revision: start.revision }),
  };
}

const none = {} as FollowUpFields;
