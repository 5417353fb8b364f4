import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { factsOf } from '#/api/saves.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useActOnce } from '#/ui/frame/toldOnce.ts';
import { useCreateNote } from '../client.ts';
import { notePath } from '../paths.ts';
import type { NewNote } from '../records.ts';
import { type DraftKeeper, draftAsText } from './DraftKeeper.ts';

/** Has the server create the page that "New page" has opened, while one already types in it. */
export function useCreation(id: string, newNote: NewNote | undefined, keeper: DraftKeeper) {
  const navigate = useNavigate();
  const { mutateForAnswer, lastSave, error, again } = useCreateNote({
    source: `new note ${id}`,
    textOf: () => (keeper.isSaved() ? undefined : draftAsText(keeper.state)),
    waitsForReads: false,
  });
  const create = () =>
    newNote &&
    mutateForAnswer({ ...newNote, begunAs: id }, (page) => {
      // The next page may be on its way already.
      if (window.location.pathname !== notePath(id)) return;
      navigate(notePath(page.id), { replace: true, state: { begunAs: id } });
    });
  useActOnce('newNote', create);
  useEffect(() => {
    // The shell says why.
    if (error) keeper.show({ status: 'error' });
  }, [error, keeper]);

  /** For what was typed since: what has failed is tried again, and what was dismissed is sent anew. */
  return useStableCallback(() => {
    if (!lastSave) return keeper.state.status === 'pending' && create();
    // Should it fail, the shell shows what was typed until now.
    factsOf(lastSave).text = draftAsText(keeper.state);
    again();
  });
}
