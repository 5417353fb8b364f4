import type { ReactNode } from 'react';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import type { DialogWrite } from '#/ui/dialogs/FormDialog.tsx';

interface TimeConfirmDialogProps {
  title: string;
  confirmLabel: string;
  write: DialogWrite & { mutate: (sent: undefined, whenSaved: () => void) => void };
  onClose: () => void;
  children: ReactNode;
}

/** Asks for confirmation before a write that can't be undone, and closes when it is done. */
export function TimeConfirmDialog(props: TimeConfirmDialogProps) {
  const { write, onClose } = props;
  return <ConfirmDialog {...props} onConfirm={() => write.mutate(undefined, onClose)} />;
}
