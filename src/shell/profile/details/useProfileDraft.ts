import { useEffect, useEffectEvent, useRef } from 'react';
import { updateProfile } from '#/api/iam.ts';
import type { ProfileChange, UserProfile } from '#/api/iamRecords.ts';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useStableCallback } from '#/ui/kit/useStableCallback.ts';
import { useProfileCache } from '../useProfileCache.ts';
import { useSectionAutosave } from '../useSectionAutosave.ts';

const typingPause = 600;

type Texts = { [Field in keyof ProfileChange]-?: string };

/**
 * The profile's texts as they are typed. They save themselves together: a moment after the last key,
 * and at once when a field or the section is left. What could not be saved then is there again when
 * the user comes back, and is sent once more.
 */
export function useProfileDraft({ display_name, name, headline, about }: UserProfile) {
  const { setProfile } = useProfileCache();
  const start = { display_name: display_name || name, headline, about };
  const { draft, from, change, forget } = useDraft<Texts>(start, 'profile');
  const changed = changedTexts(from, draft);
  const latest = useStableCallback(() => changed);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { save, ...queue } = useSectionAutosave({
    submit: async (sent: ProfileChange) => {
      setProfile(await updateProfile(sent, { keepalive: true }));
      // What was typed over since it was sent stays.
      if (JSON.stringify(latest()) === JSON.stringify(sent)) forget();
    },
    fallbackError: "Couldn't save.",
  });

  const saveNow = () => {
    clearTimeout(timer.current);
    if (Object.keys(latest()).length > 0) save(latest());
  };
  useSaveOnLeaving(saveNow);
  const saveWhatWasLeft = useEffectEvent(saveNow);
  useEffect(() => saveWhatWasLeft(), []);

  return {
    texts: draft,
    queue,
    saveNow,
    type: (typed: Partial<Texts>) => {
      change(typed);
      clearTimeout(timer.current);
      timer.current = setTimeout(saveNow, typingPause);
    },
  };
}

const changedTexts = (from: Texts, to: Texts): ProfileChange =>
  Object.fromEntries(
    Object.entries(to).filter(([field, text]) => text !== from[field as keyof Texts]),
  );
