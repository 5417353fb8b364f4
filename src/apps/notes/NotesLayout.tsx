import { onlineManager } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { Navigate, Outlet, useLocation, useParams } from 'react-router';
import { type Places, useScrollPlace } from '#/ui/frame/scrollPlace.ts';
import { useToldOnce } from '#/ui/frame/toldOnce.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';
import { useRecoverNote } from './client.ts';
import styles from './NotesLayout.module.css';
import { notePath, screenOf } from './paths.ts';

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
  // Otherwise it waits for the network.
  const [isMoved] = useState(() => onlineManager.isOnline());
  if (typeof id !== 'string') return null;
  return (
    <UndoNotice
      floating
      saving={recover}
      failureText="Could not restore."
      onUndo={() => recover.mutate(id, dismiss)}
      onDismiss={dismiss}
    >
      {isMoved ? 'Moved to trash' : 'Moves to trash once you are back online'}
    </UndoNotice>
  );
}

/** Old links name folders, which are ordinary pages now. */
export function NoteFolderRedirect() {
  return <Navigate to={notePath(useParams().folderId ?? '')} replace />;
}
