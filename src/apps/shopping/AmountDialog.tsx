import type { ReactNode } from 'react';
import { type DialogWrite, FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { amountHint, parseAmount } from './prices.ts';
import type { PriceAmount } from './records.ts';

interface AmountDialogProps {
  title: string;
  label: string;
  start: PriceAmount | null;
  write: DialogWrite;
  onSave: (amount: string) => void;
  onClose: () => void;
  children?: ReactNode;
}

/** A dialog for entering one amount of money. */
export function AmountDialog({
  title,
  label,
  start,
  write,
  onSave,
  onClose,
  children,
}: AmountDialogProps) {
  const { draft, change } = useDraft({ typed: start?.amount ?? '' });
  const amount = parseAmount(draft.typed);
  return (
    <FormDialog
      open
      sheet
      title={title}
      submitLabel="Save"
      canSubmit={amount !== undefined}
      hint={draft.typed && amountHint}
      write={write}
      failed="Could not save."
      onSubmit={() => amount && onSave(amount)}
      onClose={onClose}
    >
      <FormField label={label}>
        <NumberInput required value={draft.typed} onChange={(typed) => change({ typed })} />
      </FormField>
      {children}
    </FormDialog>
  );
}
