import { useCallback } from 'react';
import { useNavigate } from 'react-router';
import { useCreateNote } from './client.ts';
import { notePath } from './paths.ts';

/** Makes a page and opens it, also when what asked for it has gone by then. */
export function useNewNotePage(onCreated?: () => void) {
  const navigate = useNavigate();
  const create = useCreateNote((page) => {
    onCreated?.();
    navigate(notePath(page.id));
  });
  const { mutate } = create;
  const newPage = useCallback(
    (parentId: string | null, title = '') => mutate({ parentId, title }),
    [mutate],
  );
  return { create, newPage };
}
