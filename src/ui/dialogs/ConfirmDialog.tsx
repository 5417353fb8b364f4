import type { ReactNode } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Dialog, DialogContent } from './Dialog.tsx';
import type { DialogWrites } from './FormDialog.tsx';

export interface ConfirmDialogProps {
  /** The question: "Delete this recipe?" */
  title: ReactNode;
  confirmLabel: string;
  cancelLabel?: string;
  /** What is confirmed destroys something. */
  danger?: boolean;
  /** What is confirmed. Should it fail when the dialog has been closed, the shell says so. */
  write?: DialogWrites;
  /** The confirmed work is under way, where more is done than the write. */
  pending?: boolean;
  /** What else went wrong. */
  error?: unknown;
  /** Said when the failure gives no reason. */
  failureText?: string;
  /** Start the work, and stop drawing the dialog when it has succeeded. */
  onConfirm: () => void;
  /** Every other way out. */
  onClose: () => void;
  /** What will happen, in a sentence or two. */
  children?: ReactNode;
}

/** Asks before something that cannot be taken back. Open while it is drawn. */
export function ConfirmDialog({
  title,
  confirmLabel,
  cancelLabel = 'Cancel',
  danger = true,
  write = [],
  pending = false,
  error,
  failureText = 'That did not work. Try again.',
  onConfirm,
  onClose,
  children,
}: ConfirmDialogProps) {
  const writeFailure = useFailureText(write, failureText, true, title);
  const failure = writeFailure ?? (error ? errorText(error, failureText) : undefined);
  const isPending = pending || [write].flat().some((one) => one.isPending);
  return (
    <Dialog open onOpenChange={(wish) => !wish && onClose()}>
      <DialogContent title={title} description={children}>
        <div className={forms.formStack}>
          {failure && <Notice tone="error">{failure}</Notice>}
          <div className={forms.formActions}>
            {/* First, so that a hasty Enter destroys nothing. */}
            <Button variant="ghost" onClick={onClose}>
              {cancelLabel}
            </Button>
            <Button variant={danger ? 'danger' : 'primary'} loading={isPending} onClick={onConfirm}>
              {confirmLabel}
            </Button>
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
