import { useEffect, useRef, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { updateProfile } from '#/api/iam.ts';
import type { ProfileChange } from '#/api/iamRecords.ts';
import { useAutosaveQueue } from '#/ui/autosave/useAutosaveQueue.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useToast } from '../ToastProvider.tsx';
import { useProfileCache } from '../useProfileCache.ts';

const typingPause = 600;
const couldNotSave = "Couldn't save.";

/**
 * The profile's texts as they are typed. They save themselves together: a moment after the last
 * key, and at once when a field or the section is left.
 */
export function useProfileDraft() {
  const { setProfile } = useProfileCache();
  const [typed, setTyped] = useState<ProfileChange>({});
  const unsaved = useRef<ProfileChange>({});
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const notify = useToast();
  const gone = useRef(false);
  useEffect(
    () => () => {
      gone.current = true;
    },
    [],
  );
  const { save, ...queue } = useAutosaveQueue({
    submit: (change: ProfileChange) =>
      updateProfile(change, { keepalive: true }).catch((failure: unknown) => {
        // The section's own status can't be seen any more.
        if (gone.current) notify(errorText(failure, couldNotSave));
        throw failure;
      }),
    onSaved: setProfile,
    fallbackError: couldNotSave,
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
