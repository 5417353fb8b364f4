import { useRef } from 'react';
import { Navigate, Outlet, useLocation, useParams } from 'react-router';
import { factsOf, useSaves } from '#/api/saves.ts';
import { hasWaited } from '#/api/waiting.ts';
import { type Places, useScrollPlace } from '#/ui/frame/scrollPlace.ts';
import { useToldOnce } from '#/ui/frame/toldOnce.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';
import { useRecoverNote } from './client.ts';
import styles from './NotesLayout.module.css';
import { notePath, screenOf } from './paths.ts';
import { entryPath } from './useNotebook.ts';

const places: Places = new Map();

/** Has its own scroll area, so that each screen's top bar stays visible. */
export function NotesLayout() {
  const location = useLocation();
  const screen = screenOf(location);
  const area = useRef<HTMLDivElement>(null);
  useScrollPlace(places, screen, () => area.current);
  return (
    <>
      <div key={screen} ref={area} className={styles.scroller}>
        {/* What loads replaces its own element. This one stays, and its growth is noticed. */}
        <div>
          <Outlet />
        </div>
      </div>
      <TrashNotice key={`trashed on the way to ${screen}`} />
    </>
  );
}

/** Offers to restore the page that was just moved to the trash. */
function TrashNotice() {
  const [id, dismiss] = useToldOnce('justTrashed');
  const recover = useRecoverNote();
  const trashing = useSaves((save) => factsOf(save).call?.about === entryPath(String(id))).at(-1);
  // The shell says why, and offers to try again.
  if (trashing?.state.status === 'error') dismiss();
  if (typeof id !== 'string') return null;
  return (
    <UndoNotice
      floating
      saving={recover}
      failureText="Could not restore."
      onUndo={() => recover.mutate(id, dismiss)}
      onDismiss={dismiss}
    >
      {trashing?.state.status === 'pending' && hasWaited(trashing)
        ? 'Moves to trash once you are back online'
        : 'Moved to trash'}
    </UndoNotice>
  );
}

/** Old links name folders, which are ordinary pages now. */
export function NoteFolderRedirect() {
  return <Navigate to={notePath(useParams().folderId ?? '')} replace />;
}
