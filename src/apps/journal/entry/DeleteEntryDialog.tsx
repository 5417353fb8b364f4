/*
 * Asks for confirmation before an entry is deleted. Opening the dialog sends nothing: the request
 * starts when the user confirms, and taking the dialog away is left to the caller through onClose.
 */
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { useDeleteEntry } from '../client.ts';
import { useLeaveForJournal } from '../useLeaveForJournal.ts';

interface DeleteEntryDialogProps {
  id: string;
  onClose: () => void;
}

export function DeleteEntryDialog({ id, onClose }: DeleteEntryDialogProps) {
  const remove = useDeleteEntry(id, useLeaveForJournal());
  return (
    <ConfirmDialog
      title="Delete entry?"
      confirmLabel="Delete entry"
      write={remove}
      failureText="Could not delete entry."
      onConfirm={() => remove.mutate()}
      onClose={onClose}
    >
      This entry and its recordings will be deleted.
    </ConfirmDialog>
  );
}
