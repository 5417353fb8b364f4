import { type FormEvent, type ReactElement, type ReactNode, useId } from 'react';
import { type FailingSave, useFailureText } from '#/api/failureView.ts';
import type { SavedForm } from '#/api/useSave.ts';
import { type BusySave, useIsBusy, type Work } from '#/api/waiting.ts';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { reportHalfTyped } from '#/ui/kit/reportHalfTyped.ts';
import { bringIntoView } from '#/ui/kit/whenDrawn.ts';
import {
  Dialog,
  DialogClose,
  DialogContent,
  type DialogContentProps,
  DialogTrigger,
} from './Dialog.tsx';
import styles from './FormDialog.module.css';

export interface FormDialogProps {
  open: boolean;
  title: ReactNode;
  description?: ReactNode;
  submitLabel: string;
  /**
   * The saving that submitting sends. If it fails after the dialog has been closed, the shell shows the
   * error.
   */
  saving?: DialogSaves;
  /** Shown if it fails and the server gives no reason: "Could not save the product. Try again." */
  failed?: string;
  /** The submission is in progress, if it is more than the saving. */
  pending?: Work;
  /** The form is complete enough to submit. */
  canSubmit?: boolean;
  /** What the form still lacks; shown beside the buttons while it can't be submitted. */
  hint?: ReactNode;
  /** Any other error of the last submission. */
  error?: string | null | undefined;
  /** The action destroys something. */
  danger?: boolean;
  wide?: boolean;
  sheet?: DialogContentProps['sheet'];
  className?: string;
  /** Start the action, and close the dialog once it is saved or waits for the network: give `mutate` what closes it. */
  onSubmit: () => void;
  /** The user asks to close the dialog; it stays until `open` is false. */
  onClose: () => void;
  /** "Cancel" was pressed. Called just before `onClose`: only "Cancel" also discards what was typed. */
  onCancel?: () => void;
  /** The element that opens the dialog with its own press handler; it gets the focus back. */
  trigger?: ReactElement;
  children?: ReactNode;
}

/** With its `useForm`, "Cancel" throws away what was typed; every other way of closing keeps it. */
export type DialogSave = FailingSave & BusySave & { form?: SavedForm | undefined };
export type DialogSaves = DialogSave | readonly DialogSave[];

/** A dialog with one form. It keeps no state: the caller decides what is open, pending or failed. */
export function FormDialog({
  open,
  title,
  description,
  submitLabel,
  saving = [],
  failed = 'Could not save. Try again.',
  pending,
  canSubmit = true,
  hint,
  error,
  danger = false,
  wide = false,
  sheet = false,
  className,
  onSubmit,
  onClose,
  onCancel,
  trigger,
  children,
}: FormDialogProps) {
  const formId = useId();
  const failure = useFailureText(saving, failed, open, title) ?? error;
  const savings = [saving].flat();
  const form = savings.find((one) => one.form)?.form;
  // "Cancel" throws away what was typed: Tab reaches it last.
  const discards = Boolean(form || onCancel);
  const isPending = useIsBusy(pending, savings);
  const questions = savings.filter((one) => !one.form);

  const submitButton = (
    <Button
      type="submit"
      form={formId}
      variant={danger ? 'danger' : 'primary'}
      className={forms.last}
      loading={isPending}
      // Not `disabled`: after a long text, Tab would lead to "Cancel".
      aria-disabled={!canSubmit}
    >
      {submitLabel}
    </Button>
  );
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    // React events bubble through portals: the form that opened this dialog would be submitted too.
    event.stopPropagation();
    if (!canSubmit || isPending) return;
    if (!reportHalfTyped(event.currentTarget)) onSubmit();
  };

  return (
    <Dialog open={open} saving={questions} onOpenChange={(wish) => !wish && onClose()}>
      {trigger && <DialogTrigger>{trigger}</DialogTrigger>}
      <DialogContent
        title={title}
        description={description}
        sheet={sheet}
        className={classes(wide && forms.wideDialog, className)}
        footer={
          <div className={forms.formActions}>
            {hint && !canSubmit && (
              <p role="status" className={styles.hint}>
                {hint}
              </p>
            )}
            {discards && submitButton}
            <DialogClose
              onClick={() => {
                form?.discard();
                onCancel?.();
              }}
            >
              Cancel
            </DialogClose>
            {!discards && submitButton}
          </div>
        }
      >
        <form id={formId} className={forms.formStack} noValidate onSubmit={submit}>
          {failure && (
            // The user may have scrolled down to the last field.
            <Notice ref={bringIntoView} tone="error">
              {failure}
            </Notice>
          )}
          {children}
          {form && <LeftOverText form={form} />}
        </form>
      </DialogContent>
    </Dialog>
  );
}
