/*
 * Asks for confirmation before a reflection is deleted, with the same wording wherever it is used;
 * the caller supplies the deletion's state and both callbacks.
 */
import { ConfirmDialog, type ConfirmDialogProps } from '#/ui/dialogs/ConfirmDialog.tsx';

type DiscardReflectionDialogProps = Pick<ConfirmDialogProps, 'saving' | 'onConfirm' | 'onClose'>;

export const DiscardReflectionDialog = (props: DiscardReflectionDialogProps) => (
  <ConfirmDialog
    title="Discard reflection?"
    confirmLabel="Discard reflection"
    failureText="Could not discard reflection."
    {...props}
  >
    The conversation and its recordings will be deleted.
  </ConfirmDialog>
);
