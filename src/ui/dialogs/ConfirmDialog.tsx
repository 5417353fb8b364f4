import type { ReactNode } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Dialog, DialogContent } from './Dialog.tsx';

export interface ConfirmDialogProps {
  /** The question: "Delete this recipe?" */
  title: ReactNode;
  confirmLabel: string;
  cancelLabel?: string;
  /** What is confirmed destroys something. */
  danger?: boolean;
  /** The confirmed work is under way. */
  pending?: boolean;
  /** The `error` of its write. */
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
  pending = false,
  error,
  failureText = 'That did not work. Try again.',
  onConfirm,
  onClose,
  children,
}: ConfirmDialogProps) {
  return (
    <Dialog open onOpenChange={(wish) => !wish && onClose()}>
      <DialogContent title={title} description={children}>
        <div className={forms.formStack}>
          {error ? <Notice tone="error">{errorText(error, failureText)}</Notice> : null}
          <div className={forms.formActions}>
            {/* First, so that a hasty Enter destroys nothing. */}
            <Button variant="ghost" onClick={onClose}>
              {cancelLabel}
            </Button>
            <Button variant={danger ? 'danger' : 'primary'} loading={pending} onClick={onConfirm}>
              {confirmLabel}
            </Button>
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
