import { useNavigate } from 'react-router';
import { unsavedId } from '#/platform/randomId.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { notePath } from './paths.ts';
import type { NewNote } from './records.ts';

/** Opens a new page, in which one can type at once. Its screen has the server create it. */
export function useNewNotePage() {
  const navigate = useNavigate();
  return useStableCallback((newNote: NewNote) =>
    navigate(notePath(unsavedId()), { state: { newNote } }),
  );
}
