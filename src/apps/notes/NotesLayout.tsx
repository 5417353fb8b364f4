import { Navigate, Outlet, useLocation, useParams } from 'react-router';
import { useToldOnce } from '#/ui/frame/toldOnce.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';
import { useRecoverNote } from './client.ts';
import styles from './NotesLayout.module.css';
import { notePath } from './paths.ts';

/** Scrolls by itself, so that each screen's top bar stays on view. */
export function NotesLayout() {
  const { pathname } = useLocation();
  return (
    <>
      <div key={pathname} className={styles.scroller}>
        <Outlet />
      </div>
      <TrashNotice key={`trashed on the way to ${pathname}`} />
    </>
  );
}

/** Offers the page back that was moved to the trash just before. */
function TrashNotice() {
  const [id, dismiss] = useToldOnce('justTrashed');
  const recover = useRecoverNote(dismiss);
  if (typeof id !== 'string') return null;
  return (
    <UndoNotice
      floating
      write={recover}
      failureText="Could not restore."
      onUndo={() => recover.mutate(id)}
      onDismiss={dismiss}
    >
      Moved to trash
    </UndoNotice>
  );
}

/** Folders were once something else than pages. */
export function NoteFolderRedirect() {
  return <Navigate to={notePath(useParams().folderId ?? '')} replace />;
}
