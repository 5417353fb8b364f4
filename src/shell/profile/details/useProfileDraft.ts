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
 * The profile's texts while they are edited. They are saved together: shortly after the last key press,
 * and at once when a field or the section is left. If that fails, they are kept, and sent again when the
 * user returns to the section.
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
      // Keep the draft if it was edited after this was sent.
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
