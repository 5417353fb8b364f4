import type { ReactNode } from 'react';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import type { DialogWrite } from '#/ui/dialogs/FormDialog.tsx';

interface TimeConfirmDialogProps {
  title: string;
  confirmLabel: string;
  write: DialogWrite & { mutate: () => void };
  onClose: () => void;
  children: ReactNode;
}

/** Asks for confirmation before a write that can't be undone. */
export function TimeConfirmDialog(props: TimeConfirmDialogProps) {
  return <ConfirmDialog {...props} onConfirm={() => props.write.mutate()} />;
}
