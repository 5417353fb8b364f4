/*
 * Decides which follow-up dialogs are open and connects them to the controls and to one shared
 * draft. The details can lie beneath the schedule editor or the delete confirmation, and these two
 * can also open without them. Editing the schedule from the details puts the typed fields into
 * `open.schedule`, so that one save covers both. A save or deletion that succeeds closes
 * everything and drops the draft, while a failed one leaves all as it was.
 */
import { savedOrSafe } from '#/api/waiting.ts';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { FollowUpDetailsDialog } from './FollowUpDetailsDialog.tsx';
import { FollowUpFailure } from './FollowUpNotices.tsx';
import { FollowUpScheduleEditor } from './FollowUpScheduleEditor.tsx';
import type { ChatFollowUpControls } from './followUpContext.ts';
import type { ChatFollowUp } from './records.ts';
import { useFollowUpForm } from './useFollowUpForm.ts';

/** Each with the follow-up as it was when the dialog opened. */
export interface OpenFollowUpDialogs {
  details?: ChatFollowUp | null;
  schedule?: ChatFollowUp | null;
  deleting?: boolean;
}

interface FollowUpDialogsProps {
  controls: ChatFollowUpControls;
  open: OpenFollowUpDialogs;
  /** Each reload resets the forms. */
  reloads: number;
  /**
   * Takes a function of the open dialogs, so that a change made after waiting builds on the latest
   * state.
   */
  change: (next: (open: OpenFollowUpDialogs) => OpenFollowUpDialogs) => void;
}

export function FollowUpDialogs({ open, reloads, change, ...props }: FollowUpDialogsProps) {
  const { details, schedule: edited, deleting } = open;
  const form = useFollowUpForm(details);
  const controls = {
    ...props.controls,
    // A reload that succeeds replaces what the draft was based on, so the draft goes too. After a
    // failed one the typed text stays.
    reload: async () => {
      const isReloaded = await props.controls.reload();
      if (isReloaded) form.discard();
      return isReloaded;
    },
  };
  // Merges, so `{ schedule: null }` closes the editor and leaves the details open beneath it. An
  // error shown so far is dismissed, or it would turn up in the next dialog.
  const set = (dialog: OpenFollowUpDialogs) => {
    controls.dismissError();
    change((others) => ({ ...others, ...dialog }));
  };
  const closeAllAfter = async (work: Promise<unknown>) => {
    // Any falsy result of the work counts as a failure here, which keeps the dialogs open with
    // their text.
    if (!(await savedOrSafe(work.then(Boolean)))) return;
    form.discard();
    change(() => ({}));
  };

  const upper = (
    <>
      {edited && (
        <FollowUpScheduleEditor
          formKey={reloads}
          schedule={edited.schedule}
          controls={controls}
          onClose={() => set({ schedule: null })}
          onSave={(schedule) =>
            closeAllAfter(controls.save({ ...edited, schedule }, edited.revision))
          }
        />
      )}
      {deleting && (
        <DeleteConfirmation
          controls={controls}
          onClose={() => set({ deleting: false })}
          onConfirm={() => closeAllAfter(controls.remove())}
        />
      )}
    </>
  );
  // Without details there is nothing to nest the upper dialogs in, so they stand alone.
  if (!details) return upper;
  return (
    <FollowUpDetailsDialog
      form={form}
      opened={details}
      controls={controls}
      isCovered={Boolean(edited || deleting)}
      onClose={() => change(() => ({}))}
      onSave={(fields, revision) => closeAllAfter(controls.save(fields, revision))}
      onEdit={(schedule) => set({ schedule })}
    >
      {upper}
    </FollowUpDetailsDialog>
  );
}

interface DeleteConfirmationProps {
  controls: ChatFollowUpControls;
  onClose: () => void;
  onConfirm: () => void;
}

/**
 * Stays open while the deletion runs and shows its failure, so the user can try again from here.
 * Closing it is left to the parent, after success.
 */
function DeleteConfirmation({ controls, onClose, onConfirm }: DeleteConfirmationProps) {
  const { busy } = controls;
  return (
    <Dialog open onOpenChange={() => busy || onClose()}>
      <DialogContent
        title="Delete follow-up?"
        description="Future runs will stop. Past runs and replies stay in this chat."
        canClose={!busy}
      >
        <div className={forms.formStack}>
          <FollowUpFailure controls={controls} />
          <div className={forms.formActions}>
            <Button variant="ghost" disabled={busy} onClick={onClose}>
              Cancel
            </Button>
            <Button variant="danger" busy={busy} onClick={onConfirm}>
              Delete follow-up
            </Button>
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
