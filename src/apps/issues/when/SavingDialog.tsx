import type { ReactNode } from 'react';
import type { FailingWrites } from '#/api/failureView.ts';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import look from '../issues.module.css';

interface SavingDialogProps {
  title: string;
  /** "Saving date…", or why nothing is saved. */
  status: string | false;
  write: FailingWrites;
  failed: string;
  onClose: () => void;
  children: ReactNode;
}

/** A dialog that saves every change immediately. */
export function SavingDialog({
  title,
  status,
  write,
  failed,
  onClose,
  children,
}: SavingDialogProps) {
  return (
    <Dialog open onOpenChange={(open) => !open && onClose()}>
      <DialogContent
        title={title}
        footer={
          <div className={look.controls}>
            <p role="status" className={classes(look.muted, look.fills)}>
              {status}
            </p>
            <Button variant="ghost" onClick={onClose}>
              Close
            </Button>
          </div>
        }
      >
        <div className={forms.formStack}>
          <WriteFailure write={write}>{failed}</WriteFailure>
          {children}
        </div>
      </DialogContent>
    </Dialog>
  );
}
