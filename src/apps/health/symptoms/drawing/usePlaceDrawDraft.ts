/*
 * Ties a `PlaceDraft` to the life of an editor component. The draft holds the state and the
 * component follows it as an external store; strokes loaded later are handed in by an effect. On
 * leaving, the draft is persisted, and a failure is reported with a way to try again.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { useIsShown } from '#/api/appData.ts';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { healthQueryKeys } from '../../client.ts';
import { refusalText } from '../../saveErrorText.ts';
import { showDrawingAhead, useUploadPhoto } from './client.ts';
import { type DraftSubject, PlaceDraft } from './PlaceDraft.ts';

/** A draft that is saved when its editor unmounts. If that fails, the shell's notice keeps it. */
export function usePlaceDrawDraft(subject: Omit<DraftSubject, 'showAhead' | 'upload' | 'refresh'>) {
  const cache = useQueryClient();
  const isShown = useIsShown();
  const upload = useUploadPhoto();
  // Made once, in the first render. Later changes to `subject` don't reach it, apart from
  // `initial`.
  const [draft] = useState(
    () =>
      new PlaceDraft({
        ...subject,
        showAhead: (episode, strokes) => showDrawingAhead(cache, episode, strokes),
        upload,
        refresh: () => cache.invalidateQueries({ queryKey: healthQueryKeys.all }),
      }),
  );
  // The draft's methods are passed on without their object, here and below, so they must work
  // without `this`.
  const { undoList, ...state } = useSyncExternalStore(draft.subscribe, draft.current);

  useLayoutEffect(() => {
    if (subject.initial) draft.beginFrom(subject.initial);
  }, [draft, subject.initial]);

  useSaveOnLeaving(async () => {
    // Called before waiting, so that it remembers the user who left the editor, not one who signs
    // in during the save.
    const isSameUser = rememberUser();
    const result = await draft.persist();
    if (result.ok || isShown.current) return;
    reportFailedSave({
      message: `Could not save the drawing of ${subject.place.name}.`,
      error: result.error,
      reasonOf: refusalText,
      isSameUser,
      retry: async () => {
        const again = await draft.persist();
        // `persist` reports failure in its result, so it is thrown here to make the retry fail.
        if (!again.ok) throw again.error;
      },
    });
  });

  const { commit, undo, persist, addPhoto } = draft;
  return { ...state, canUndo: undoList.length > 0, commit, undo, persist, addPhoto };
}
