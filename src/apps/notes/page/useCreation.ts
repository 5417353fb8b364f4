import { useNavigate } from 'react-router';
import { useActOnce } from '#/ui/frame/toldOnce.ts';
import { useCreateNote } from '../client.ts';
import { notePath } from '../paths.ts';
import type { NewNote } from '../records.ts';
import type { DraftKeeper } from './DraftKeeper.ts';

/** Has the server create the page that "New page" has opened, while one already types in it. */
export function useCreation(id: string, keeper: DraftKeeper): void {
  const navigate = useNavigate();
  const { mutateForAnswer } = useCreateNote((page) => keeper.createdAs(page.id));
  useActOnce('newNote', (newNote) =>
    mutateForAnswer({ ...(newNote as NewNote), begunAs: id }, (page) =>
      navigate(notePath(page.id), { replace: true, state: { begunAs: id } }),
    ),
  );
}
