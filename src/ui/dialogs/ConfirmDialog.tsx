import type { ReactNode } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Dialog, DialogClose, DialogContent } from './Dialog.tsx';
import type { DialogSaves } from './FormDialog.tsx';

export interface ConfirmDialogProps {
  /** The question: "Delete this recipe?" */
  title: ReactNode;
  confirmLabel?: string;
  cancelLabel?: string;
  /** The confirmed action destroys something. */
  danger?: boolean;
  /** The confirmed saving. If it fails after the dialog has been closed, the shell shows the error. */
  saving?: DialogSaves;
  /** The confirmed action is in progress, if it is more than the saving. */
  pending?: boolean;
  /** Any other error. */
  error?: unknown;
  /** Shown if the error gives no reason. */
  failureText?: string;
  /** Start the action, and stop rendering the dialog when it has succeeded. */
  onConfirm: () => void;
  /** Called for every other way of closing it. */
  onClose: () => void;
  /** What will happen, in a sentence or two. */
  children?: ReactNode;
}

/** Asks for confirmation before something irreversible. It is open while it is rendered. */
export function ConfirmDialog({
  title,
  confirmLabel = 'Delete',
  cancelLabel = 'Cancel',
  danger = true,
  saving = [],
  pending = false,
  error,
  failureText = 'That did not work. Try again.',
  onConfirm,
  onClose,
  children,
}: ConfirmDialogProps) {
  const saveFailure = useFailureText(saving, failureText, true, title);
  const failure = saveFailure ?? (error ? errorText(error, failureText) : undefined);
  return (
    <Dialog open saving={saving} onOpenChange={(wish) => !wish && onClose()}>
      <DialogContent title={title} description={children}>
        <div className={forms.formStack}>
          {failure && <Notice tone="error">{failure}</Notice>}
          <div className={forms.formActions}>
            {/* First, so that pressing Enter in haste destroys nothing. */}
            <DialogClose>{cancelLabel}</DialogClose>
            <Button
              variant={danger ? 'danger' : 'primary'}
              loading={pending || saving}
              onClick={() => onConfirm()}
            >
              {confirmLabel}
            </Button>
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
