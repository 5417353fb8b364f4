/*
 * Checks an amount while it is typed and hands only the parsed form to onSave. The caller owns the
 * draft and the saving state, so this dialog keeps nothing itself.
 */
import type { ReactNode } from 'react';
import { type DialogSave, FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import type { useForm } from '#/ui/fields/useForm.ts';
import { amountHint, parseAmount } from './prices.ts';

interface AmountDialogProps {
  title: string;
  label: string;
  form: ReturnType<typeof useForm<{ typed: string }>>;
  saving: DialogSave;
  onSave: (amount: string) => void;
  onClose: () => void;
  children?: ReactNode;
}

/** A dialog for entering one amount of money. */
export function AmountDialog({
  title,
  label,
  form,
  saving,
  onSave,
  onClose,
  children,
}: AmountDialogProps) {
  const { typed } = form.draft;
  // Undefined for text that isn't an amount, which disables the submit button. The hint needs some
  // text, so an untouched empty field isn't commented on.
  const amount = parseAmount(typed);
  return (
    <FormDialog
      open
      sheet
      title={title}
      submitLabel="Save"
      canSubmit={amount !== undefined}
      hint={typed && amountHint}
      saving={saving}
      failed="Could not save."
      onSubmit={() => amount && onSave(amount)}
      onClose={onClose}
    >
      <FormField label={label}>
        <NumberInput required value={typed} onChange={(amount) => form.change({ typed: amount })} />
      </FormField>
      {children}
    </FormDialog>
  );
}
