/*
 * Offers the actions on one page in a menu, with the failure notice and the move dialog rendered
 * beside it, so that neither depends on the menu being open. Which actions appear follows from the
 * entry: one with a deleted_at can only be restored, any other can be moved or trashed.
 */
import { ArchiveRestore, FolderInput, History, Link2, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useRecoverNote, useTrashNote } from '../client.ts';
import type { NotebookEntry } from '../records.ts';
import { MovePageDialog } from '../tree/MovePageDialog.tsx';
import styles from './NotePage.module.css';

interface PageActionsMenuProps {
  id: string;
  /** Undefined until the notebook has loaded, and briefly after the page was moved to the trash. */
  entry: NotebookEntry | undefined;
  /**
   * Trashing waits for this promise. If it rejects, the page is not trashed and the user stays on
   * it.
   */
  beforeTrash: () => Promise<unknown>;
  /** Set when the top bar has no space for the panels' buttons. */
  panels: { toggleHistory: () => void; toggleLinks: () => void } | undefined;
}

/**
 * Hidden from screen readers because each item has its text beside the icon.
 */
const glyph = { size: 16, strokeWidth: 1.75, 'aria-hidden': true };

export function PageActionsMenu({ id, entry, beforeTrash, panels }: PageActionsMenuProps) {
  const navigate = useNavigate();
  // The dialog is mounted only while this is true, so each opening starts with fresh state.
  const [moving, setMoving] = useState(false);
  const recover = useRecoverNote();
  const trash = useTrashNote(id);
  // Replaces the history entry, so Back doesn't lead to the page that was just trashed.
  const leave = () => navigate('/notes', { replace: true, state: { justTrashed: id } });
  // If the save fails, the page's own notice reports it.
  const moveToTrash = () =>
    beforeTrash().then(
      () => trash.mutate(undefined, leave),
      () => {},
    );
  // Has to stay below the hooks, which must run whether or not there is an entry. When the entry
  // vanishes after trashing, the component renders nothing but stays mounted.
  if (!entry) return null;

  return (
    <>
      <MoreMenu label={`Actions for ${entry.name}`}>
        {panels && (
          <>
            <MenuItem icon={<History {...glyph} />} onSelect={panels.toggleHistory}>
              History
            </MenuItem>
            <MenuItem icon={<Link2 {...glyph} />} onSelect={panels.toggleLinks}>
              Links
            </MenuItem>
          </>
        )}
        {entry.deleted_at ? (
          <MenuItem
            icon={<ArchiveRestore {...glyph} />}
            busy={recover}
            onSelect={() => recover.mutate(id)}
          >
            Restore from trash
          </MenuItem>
        ) : (
          <>
            <MenuItem icon={<FolderInput {...glyph} />} onSelect={() => setMoving(true)}>
              Move to…
            </MenuItem>
            <MenuItem danger icon={<Trash2 {...glyph} />} busy={trash} onSelect={moveToTrash}>
              Move to trash
            </MenuItem>
          </>
        )}
      </MoreMenu>
      <div className={styles.menuFailure}>
        <SaveFailure saving={[trash, recover]}>Could not change this entry.</SaveFailure>
      </div>
      {moving && <MovePageDialog id={id} onClose={() => setMoving(false)} />}
    </>
  );
}
