import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { factsOf, type Save } from '#/api/saves.ts';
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
    if (error) keeper.sayNotCreated();
  }, [error, keeper]);

  /** For what is typed since: it is tried again if it has failed, also if nobody wants to hear of that any more. */
  return useStableCallback(() => {
    if (!lastSave) return create();
    showText(lastSave, keeper);
    again();
  });
}

/** Should a save fail that was pressed before, the shell shows what was typed until now. */
export function showText(save: Save, keeper: DraftKeeper): void {
  factsOf(save).text = draftAsText(keeper.state);
}
