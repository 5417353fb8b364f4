import type { ReactNode } from 'react';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import type { DialogSave } from '#/ui/dialogs/FormDialog.tsx';

interface TimeConfirmDialogProps {
  title: string;
  confirmLabel?: string;
  saving: DialogSave & { mutate: (sent: undefined, whenSaved: () => void) => void };
  onClose: () => void;
  children: ReactNode;
}

/** Asks for confirmation before a save that can't be undone, and closes when it is done. */
export function TimeConfirmDialog(props: TimeConfirmDialogProps) {
  const { saving, onClose } = props;
  return <ConfirmDialog {...props} onConfirm={() => saving.mutate(undefined, onClose)} />;
}
