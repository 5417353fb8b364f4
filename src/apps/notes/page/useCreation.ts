import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useCreateNote } from '../client.ts';
import { isUnsaved, notePath } from '../paths.ts';
import type { DraftKeeper } from './DraftKeeper.ts';

/** Has the server create the page that "New page" has opened, while one already types in it. */
export function useCreation(id: string, keeper: DraftKeeper): void {
  const { state } = useLocation();
  const navigate = useNavigate();
  const { mutate } = useCreateNote((page) => keeper.createdAs(page.id));
  const create = useEffectEvent(() =>
    mutate(state?.newNote ?? { parentId: null }, (page) =>
      navigate(notePath(page.id), { replace: true, state: { begunAs: id } }),
    ),
  );
  const isNew = isUnsaved(id);
  useEffect(() => {
    if (isNew) create();
  }, [isNew]);
}
