import type { ReactNode } from 'react';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';

interface TimeConfirmDialogProps {
  title: string;
  confirmLabel: string;
  write: { isPending: boolean; error: unknown; mutate: () => void };
  onClose: () => void;
  children: ReactNode;
}

/** Asks before a write that cannot be undone. */
export function TimeConfirmDialog({ write, ...rest }: TimeConfirmDialogProps) {
  return (
    <ConfirmDialog
      {...rest}
      pending={write.isPending}
      error={write.error}
      onConfirm={() => write.mutate()}
    />
  );
}
