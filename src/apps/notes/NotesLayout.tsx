import { Navigate, Outlet, useLocation, useNavigate, useParams } from 'react-router';
import { errorText } from '#/api/ApiError.ts';
import { useIsShown } from '#/api/appData.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';
import { useRecoverNote } from './client.ts';
import styles from './NotesLayout.module.css';
import { notePath } from './paths.ts';

/** Scrolls by itself, so that each screen's top bar stays on view. */
export function NotesLayout() {
  const { pathname, state } = useLocation();
  const justTrashed: unknown = state?.justTrashed;
  return (
    <>
      <div key={pathname} className={styles.scroller}>
        <Outlet />
      </div>
      {typeof justTrashed === 'string' && <TrashNotice key={justTrashed} id={justTrashed} />}
    </>
  );
}

function TrashNotice({ id }: { id: string }) {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const isShown = useIsShown();
  const dismiss = () => isShown.current && navigate(pathname, { replace: true });
  const recover = useRecoverNote(dismiss);
  return (
    <UndoNotice
      floating
      pending={recover.isPending}
      failed={recover.isError}
      failureText={errorText(recover.error, 'Could not restore.')}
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
