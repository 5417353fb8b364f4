import { type ReactNode, useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { amountHint, parseAmount } from './prices.ts';
import type { PriceAmount } from './records.ts';

interface AmountDialogProps {
  title: string;
  label: string;
  start: PriceAmount | null;
  write: { isPending: boolean; failure: string | undefined };
  onSave: (amount: string) => void;
  onClose: () => void;
  children?: ReactNode;
}

/** Asks for one amount of money. */
export function AmountDialog({
  title,
  label,
  start,
  write,
  onSave,
  onClose,
  children,
}: AmountDialogProps) {
  const [typed, setTyped] = useState(start?.amount ?? '');
  const amount = parseAmount(typed);
  return (
    <FormDialog
      open
      sheet
      title={title}
      submitLabel="Save"
      canSubmit={amount !== undefined}
      hint={typed && amountHint}
      pending={write.isPending}
      error={write.failure}
      onSubmit={() => amount && onSave(amount)}
      onClose={onClose}
    >
      <FormField label={label}>
        <NumberInput required value={typed} onChange={setTyped} />
      </FormField>
      {children}
    </FormDialog>
  );
}
