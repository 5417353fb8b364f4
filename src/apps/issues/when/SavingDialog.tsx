/*
 * Gives dialogs without a submit button their common frame, with failures above the fields and a
 * status line beside Close. It sends nothing itself: the caller runs the saves and passes in their
 * state.
 */
import type { ReactNode } from 'react';
import type { FailingSaves } from '#/api/failureView.ts';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import look from '../issues.module.css';

interface SavingDialogProps {
  title: string;
  /** "Saving date…", or why nothing is saved. */
  status: string | false;
  /**
   * Takes one save or a list of them, as when a dialog changes both the date and the status.
   */
  saving: FailingSaves;
  failed: string;
  onClose: () => void;
  children: ReactNode;
}

/** A dialog that saves every change immediately. */
export function SavingDialog({
  title,
  status,
  saving,
  failed,
  onClose,
  children,
}: SavingDialogProps) {
  // It is open for as long as it is mounted, so `onClose` must make the caller unmount it. The
  // status paragraph stays in place even when empty, so that screen readers notice text appearing
  // in it.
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
          <SaveFailure saving={saving}>{failed}</SaveFailure>
          {children}
        </div>
      </DialogContent>
    </Dialog>
  );
}
