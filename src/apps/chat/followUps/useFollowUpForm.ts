import { useEffect, useEffectEvent, useRef } from 'react';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { type ChatFollowUp, type FollowUpFields, pickFollowUpFields } from './records.ts';

export type FollowUpForm = ReturnType<typeof useFollowUpForm>;

/**
 * What the user types of a follow-up, with the revision that they saw meanwhile. It is kept until it
 * is saved, or until the latest version is asked for: `reloads` counts how often.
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
