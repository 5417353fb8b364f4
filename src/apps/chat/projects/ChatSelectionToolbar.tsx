/*
 * Offers the changes for the selected chats in a bar, which shrinks to a hint and a Done button
 * when selection mode is on but nothing is selected. Moves and status changes both pass through
 * `send` as one batch, with `end` handed along to finish the selection. A failure is shown in the
 * bar for as long as chats are selected. A new project goes another way: its dialog gets the
 * selected ids and calls `end` when saved.
 */
import { Plus, X } from 'lucide-react';
import { useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import type { ChatBatch } from '../client.ts';
import { useChatBatch } from '../history/client.ts';
import { type ChatSession, isOpenChat } from '../records.ts';
import styles from './ChatSelectionToolbar.module.css';
import { ProjectEditorDialog } from './ProjectEditorDialog.tsx';
import { ProjectIcon } from './ProjectIcon.tsx';
import { useChatProjects } from './useChatProjects.ts';
import type { ChatSelection } from './useChatSelection.ts';

interface ChatSelectionToolbarProps {
  selection: ChatSelection;
  /** Null on Unfiled; undefined on Settled and Archived. */
  currentProject: string | null | undefined;
}

/** Changes all selected chats at once. */
export function ChatSelectionToolbar({ selection, currentProject }: ChatSelectionToolbarProps) {
  const { selected, isModeOn, end } = selection;
  const batch = useChatBatch();
  // The dialog is drawn outside the bar, so it stays until it is closed, even if the selection
  // becomes empty meanwhile.
  const [isCreating, setCreating] = useState(false);
  const busy = useIsBusy(batch);
  // Tells what kind of change was sent last, for the failure text. It tests for the key, not its
  // value, because a move to Unfiled has a `project_id` of null.
  const isMove = batch.variables && 'project_id' in batch.variables;
  const failure = useFailureText(
    batch,
    isMove ? 'Could not move chats.' : 'Could not update chats.',
    selected.length > 0,
  );
  const send = (change: ChatBatch) => {
    // With no ids there is nothing to change, and `end` is not called either.
    if (change.session_ids.length) batch.mutate(change, end);
  };
  const move = (project_id: string | null) => send({ session_ids: idsOf(selected), project_id });
  // `chats` can be fewer than the selection. Settle leaves out chats that are working: of three
  // selected with one working, it sends two ids, and with only working ones the button is
  // disabled. Reopen and Archive send the whole selection.
  const statusButton = (
    label: string,
    status: 'done' | 'settled' | 'archived',
    chats = selected,
  ) => (
    <Button
      variant="ghost"
      size="sm"
      busy={busy}
      disabled={!chats.length}
      onClick={() => send({ session_ids: idsOf(chats), status })}
    >
      {label}
    </Button>
  );

  // Reopen appears once at least one selected chat is not open, and Archive unless all of them are
  // archived already.
  return (
    <>
      {!selected.length && isModeOn && (
        <div role="toolbar" aria-label="Selected chats" className={styles.bar} data-at-bottom>
          <span className={styles.count}>Tap chats to select them</span>
          <Button variant="ghost" size="sm" onClick={end}>
            Done
          </Button>
        </div>
      )}
      {selected.length > 0 && (
        <div role="toolbar" aria-label="Selected chats" className={styles.bar} data-at-bottom>
          <span className={styles.count}>{selected.length} selected</span>
          <div className={styles.buttons}>
            <MoveChatsMenu
              currentProject={currentProject}
              busy={busy}
              onMove={move}
              onNewProject={() => setCreating(true)}
            />
            {!selected.every(isOpenChat) && statusButton('Reopen', 'done')}
            {statusButton(
              'Settle',
              'settled',
              selected.filter(({ status }) => status !== 'working'),
            )}
            {selected.some(({ status }) => status !== 'archived') &&
              statusButton('Archive', 'archived')}
          </div>
          <IconButton
            label="Clear selection"
            onClick={() => {
              // The error belongs to the batch, not the selection, so without the reset it would
              // show again as soon as other chats are selected.
              if (failure) batch.reset();
              end();
            }}
          >
            <X size={16} aria-hidden="true" />
          </IconButton>
          {failure && (
            <p role="alert" className={styles.failure}>
              {failure}
            </p>
          )}
        </div>
      )}
      {isCreating && (
        <ProjectEditorDialog
          chats={idsOf(selected)}
          onSaved={end}
          onClose={() => setCreating(false)}
        />
      )}
    </>
  );
}

const idsOf = (chats: ChatSession[]) => chats.map(({ id }) => id);

interface MoveChatsMenuProps extends Pick<ChatSelectionToolbarProps, 'currentProject'> {
  busy: boolean;
  /**
   * Gets null for Unfiled.
   */
  onMove: (project: string | null) => void;
  onNewProject: () => void;
}

function MoveChatsMenu({ currentProject, busy, onMove, onNewProject }: MoveChatsMenuProps) {
  // Until the projects have loaded, the menu has just Unfiled and the entry for a new project.
  const projects = useChatProjects().data ?? [];
  // The leading `undefined` stands for Unfiled, and its missing id becomes null for both the
  // comparison and the move. The current place is disabled as a target. On Settled and Archived
  // `currentProject` is undefined, which equals neither null nor an id, so every target can be
  // chosen.
  return (
    <Menu
      side="top"
      align="start"
      trigger={
        <Button variant="ghost" size="sm" disabled={busy}>
          Move to
        </Button>
      }
    >
      {[undefined, ...projects].map((project) => (
        <MenuItem
          key={project?.id ?? ''}
          icon={<ProjectIcon project={project} />}
          disabled={currentProject === (project?.id ?? null)}
          onSelect={() => onMove(project?.id ?? null)}
        >
          {project?.name ?? 'Unfiled'}
        </MenuItem>
      ))}
      <MenuItem
        icon={<Plus size={16} className={styles.plus} aria-hidden="true" />}
        onSelect={onNewProject}
      >
        New project…
      </MenuItem>
    </Menu>
  );
}
