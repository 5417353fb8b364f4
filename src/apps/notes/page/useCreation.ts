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
  const typed = () => (keeper.isSaved() ? undefined : draftAsText(keeper.state));
  const { mutateForAnswer, lastSave, isPending, error } = useCreateNote({
    source: `new note ${id}`,
    textOf: typed,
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

  return {
    /** Unless that is on the list of saves. False if it has failed there: then the shell offers to try again. */
    create: useStableCallback((): boolean => {
      if (!lastSave) create();
      return !error;
    }),
    /** From now on, only the list of saves can show what was typed, should it fail. */
    leave: () => {
      if (lastSave && isPending) factsOf(lastSave).text = typed();
      else if (typed()) create();
    },
  };
}
