import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import type { ReflectionSession } from '../records.ts';
import { useDiscardReflection } from './client.ts';

interface DiscardReflectionDialogProps {
  session: ReflectionSession;
  onClose: () => void;
  /** Closes the dialog, or leaves the page below it. */
  onDiscarded: () => void;
}

export function DiscardReflectionDialog(props: DiscardReflectionDialogProps) {
  const discard = useDiscardReflection(props.session, props.onDiscarded);
  return (
    <ConfirmDialog
      title="Discard reflection?"
      confirmLabel="Discard reflection"
      write={discard}
      failureText="Could not discard reflection."
      onConfirm={() => discard.mutate()}
      onClose={props.onClose}
    >
      The conversation and its recordings will be deleted.
    </ConfirmDialog>
  );
}
