import { useCallback } from 'react';
import { useNavigate } from 'react-router';
import { useCreateNote } from './client.ts';
import { notePath } from './paths.ts';

/** Creates a page and opens it, even if the component that asked for it is gone by then. */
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
