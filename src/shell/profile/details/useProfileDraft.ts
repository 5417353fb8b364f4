import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { updateProfile } from '#/api/iam.ts';
import type { ProfileChange } from '#/api/iamRecords.ts';
import { forgetOnUserChange } from '#/api/tokens.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useProfileCache } from '../useProfileCache.ts';
import { useSectionAutosave } from '../useSectionAutosave.ts';

const typingPause = 600;

/** What was typed and is not known to be saved. It outlives the section, so that nothing is lost. */
let unsaved: ProfileChange = {};
forgetOnUserChange(() => {
  unsaved = {};
});

/**
 * The profile's texts as they are typed. They save themselves together: a moment after the last
 * key, and at once when a field or the section is left. What could not be saved then is there again
 * when the user comes back, and is sent once more.
 */
export function useProfileDraft() {
  const { setProfile } = useProfileCache();
  const [typed, setTyped] = useState(unsaved);
  const unsent = useRef(unsaved);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { save, ...queue } = useSectionAutosave({
    submit: async (change: ProfileChange) => {
      const answer = await updateProfile(change, { keepalive: true });
      unsaved = without(unsaved, change);
      return answer;
    },
    onSaved: setProfile,
    fallbackError: "Couldn't save.",
  });

  const saveNow = () => {
    clearTimeout(timer.current);
    const change = unsent.current;
    unsent.current = {};
    if (Object.keys(change).length > 0) save(change);
  };
  useSaveOnLeaving(saveNow);
  const saveWhatWasLeft = useEffectEvent(saveNow);
  useEffect(() => saveWhatWasLeft(), []);

  return {
    typed,
    queue,
    saveNow,
    type: (change: ProfileChange) => {
      setTyped((before) => ({ ...before, ...change }));
      unsaved = { ...unsaved, ...change };
      unsent.current = { ...unsent.current, ...change };
      clearTimeout(timer.current);
      timer.current = setTimeout(saveNow, typingPause);
    },
  };
}

/** What was typed over since it was sent stays. */
function without(texts: ProfileChange, saved: ProfileChange): ProfileChange {
  const left = Object.entries(texts).filter(
    ([field, text]) => saved[field as keyof ProfileChange] !== text,
  );
  return Object.fromEntries(left);
}
