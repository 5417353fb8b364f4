/*
 * Lets the user file one chat under a project, under none, or under a project made on the spot.
 * Choosing a place sends a batch with this single chat, and onClose is handed to that save, so the
 * dialog can stay open and show a failure. Choosing a new project swaps the whole dialog for the
 * project editor, which receives the chat's id.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { useIsBusy } from '#/api/waiting.ts';
import { Dialog, DialogClose, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import forms from '#/ui/kit/forms.module.css';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { ProjectEditorDialog } from '../projects/ProjectEditorDialog.tsx';
import { ProjectIcon } from '../projects/ProjectIcon.tsx';
import { useChatProjects } from '../projects/useChatProjects.ts';
import type { ChatSession } from '../records.ts';
import { useChatBatch } from './client.ts';
import styles from './MoveToProjectDialog.module.css';

export function MoveToProjectDialog({ chat, onClose }: { chat: ChatSession; onClose: () => void }) {
  const projects = useChatProjects().data ?? [];
  const batch = useChatBatch();
  const isBusy = useIsBusy(batch);
  const [isCreating, setCreating] = useState(false);
  const move = (project_id: string | null) => {
    // The project buttons are not disabled while a move is running, so this check is what stops a
    // second click from sending another one.
    if (isBusy) return;
    batch.mutate({ session_ids: [chat.id], project_id }, onClose);
  };

  // Stands after all hooks, which must run in the same order on each render. The editor gets the
  // same onClose, so closing it ends the whole move and doesn't lead back to the list.
  if (isCreating) return <ProjectEditorDialog chats={[chat.id]} onClose={onClose} />;
  return (
    <Dialog open saving={batch} onOpenChange={onClose}>
      <DialogContent
        sheet
        title="Move to"
        description="Choose a project for this chat."
        footer={
          <div className={forms.formStack}>
            <SaveFailure saving={batch}>Could not move this chat.</SaveFailure>
            <div className={forms.formActions}>
              <DialogClose>Cancel</DialogClose>
            </div>
          </div>
        }
      >
        <div className={styles.places} aria-busy={isBusy}>
          {[undefined, ...projects].map((project) => (
            <button
              key={project?.id ?? ''}
              type="button"
              disabled={chat.project_id === (project?.id ?? null)}
              onClick={() => move(project?.id ?? null)}
            >
              <ProjectIcon project={project} />
              {project?.name ?? 'Unfiled'}
            </button>
          ))}
          <button
            type="button"
            disabled={isBusy}
            onClick={() => {
              // Clears a failed move, so its error doesn't linger once the editor takes over.
              batch.reset();
              setCreating(true);
            }}
          >
            <Plus size={16} aria-hidden="true" />
            New project…
          </button>
        </div>
      </DialogContent>
    </Dialog>
  );
}
