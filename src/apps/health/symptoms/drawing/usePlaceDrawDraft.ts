import { useQueryClient } from '@tanstack/react-query';
import { useState, useSyncExternalStore } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { useIsShown } from '#/api/appData.ts';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { healthQueryKeys } from '../../client.ts';
import { saveErrorText } from '../../saveErrorText.ts';
import { type DraftSubject, PlaceDraft } from './PlaceDraft.ts';

/** A draft that saves itself when its editor goes away. Should that fail, the shell's notice holds it. */
export function usePlaceDrawDraft(subject: Omit<DraftSubject, 'refresh'>) {
  const cache = useQueryClient();
  const isShown = useIsShown();
  const refresh = () => cache.invalidateQueries({ queryKey: healthQueryKeys.all });
  const [draft] = useState(() => new PlaceDraft({ ...subject, refresh }));
  const { undoList, ...state } = useSyncExternalStore(draft.subscribe, draft.current);

  useSaveOnLeaving(async () => {
    const isSameUser = rememberUser();
    const result = await draft.persist();
    if (result.ok || isShown.current) return;
    reportFailedSave({
      message: `Could not save the drawing of ${subject.place.name}.`,
      error: inWords(result.error),
      isSameUser,
      retry: async () => {
        const again = await draft.persist();
        if (!again.ok) throw inWords(again.error);
      },
    });
  });

  const { commit, undo, persist, addPhoto } = draft;
  return { ...state, canUndo: undoList.length > 0, commit, undo, persist, addPhoto };
}

/** Health refuses with codes, which the shell's notice would show as they are. */
const inWords = (error: unknown) =>
  error instanceof ApiError ? new Error(saveErrorText(error)) : error;
