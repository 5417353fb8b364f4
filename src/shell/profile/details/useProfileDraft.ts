import { useRef, useState } from 'react';
import { updateProfile } from '#/api/iam.ts';
import type { ProfileChange } from '#/api/iamRecords.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useProfileCache } from '../useProfileCache.ts';
import { useSectionAutosave } from '../useSectionAutosave.ts';

const typingPause = 600;

/**
 * The profile's texts as they are typed. They save themselves together: a moment after the last
 * key, and at once when a field or the section is left.
 */
export function useProfileDraft() {
  const { setProfile } = useProfileCache();
  const [typed, setTyped] = useState<ProfileChange>({});
  const unsaved = useRef<ProfileChange>({});
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { save, ...queue } = useSectionAutosave({
    submit: (change: ProfileChange) => updateProfile(change, { keepalive: true }),
    onSaved: setProfile,
    fallbackError: "Couldn't save.",
  });

  const saveNow = () => {
    clearTimeout(timer.current);
    const change = unsaved.current;
    unsaved.current = {};
    if (Object.keys(change).length > 0) save(change);
  };
  useSaveOnLeaving(saveNow);

  return {
    typed,
    queue,
    saveNow,
    type: (change: ProfileChange) => {
      setTyped((before) => ({ ...before, ...change }));
      Object.assign(unsaved.current, change);
      clearTimeout(timer.current);
      timer.current = setTimeout(saveNow, typingPause);
    },
  };
}
