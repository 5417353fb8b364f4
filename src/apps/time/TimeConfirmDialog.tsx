import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';

interface TimeConfirmDialogProps {
  title: string;
  confirmLabel: string;
  write: { isPending: boolean; error: unknown; mutate: () => void };
  onClose: () => void;
  children: React.ReactNode;
}

/** Asks before a write that cannot be undone. */
export function TimeConfirmDialog({ write, ...rest }: TimeConfirmDialogProps) {
  return (
    <ConfirmDialog
      {...rest}
      danger
      cancelLabel="Cancel"
      pending={write.isPending}
      error={write.error}
      failureText="That did not work. Try again."
      onConfirm={() => write.mutate()}
    />
  );
}
