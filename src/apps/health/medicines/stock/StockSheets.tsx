import { Minus, Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import { amountText, numberText, parseCount, unitWord } from '../amounts.ts';
import { useStockChange } from '../client.ts';
import { FieldGroup } from '../editor/formPieces.tsx';
import { PillIcon } from '../PillIcon.tsx';
import type { Medicine, StockChange } from '../records.ts';
import rows from '../rows.module.css';
import { afterSavingText, packSizeChoices, stockCountText, typedStock } from './stockTexts.ts';

export interface SheetProps {
  medicine: Medicine;
  onClose: () => void;
}

export function AddPackSheet({ medicine, onClose }: SheetProps) {
  const [text, setText] = useState(numberText(medicine.pack_size ?? 30));
  const amount = parseCount(text);
  const step = (by: number) => setText(numberText(Math.max(1, (amount ?? 0) + by)));
  return (
    <StockDialog
      title="Add a pack"
      hint="Enter how many the pack holds."
      kind="pack"
      amount={amount || null}
      medicine={medicine}
      onClose={onClose}
    >
      <FieldGroup label="How many">
        <div className={rows.inline}>
          <IconButton label="Fewer" onClick={() => step(-1)}>
            <Minus size={16} aria-hidden="true" />
          </IconButton>
          <div className={rows.number}>
            <NumberInput autoFocus aria-label="How many" value={text} onChange={setText} />
          </div>
          <IconButton label="More" onClick={() => step(1)}>
            <Plus size={16} aria-hidden="true" />
          </IconButton>
          {unitWord(amount ?? 2, medicine.unit)}
        </div>
        <ChoiceButtons
          label="Pack sizes"
          hideLabel
          options={packSizeChoices(medicine).map((value) => ({
            value,
            label: dotted(amountText(value), value === medicine.pack_size && 'last pack'),
          }))}
          value={amount}
          onChange={(size) => setText(numberText(size))}
        />
      </FieldGroup>
      {amount ? <p className={rows.line}>{afterSavingText(medicine, amount)}</p> : null}
    </StockDialog>
  );
}

export function CorrectCountSheet({ medicine, onClose }: SheetProps) {
  const [text, setText] = useState(typedStock(medicine));
  return (
    <StockDialog
      title="Correct the count"
      hint="Enter how many are left, in steps of a quarter."
      kind="correction"
      amount={parseCount(text)}
      medicine={medicine}
      onClose={onClose}
    >
      <FormField
        label="How many are left"
        hint="The correction is kept in the medicine’s stock history."
      >
        <NumberInput value={text} onChange={setText} />
      </FormField>
    </StockDialog>
  );
}

interface StockDialogProps extends SheetProps {
  title: string;
  hint: string;
  kind: StockChange['kind'];
  /** Null while the typed number can't be sent. */
  amount: number | null;
  children: ReactNode;
}

function StockDialog({ medicine, kind, amount, children, ...dialog }: StockDialogProps) {
  const toast = useToast();
  const saving = useStockChange(medicine, kind, ({ name, stock, unit }) =>
    toast(`${name}: ${stockCountText(stock, unit)}`),
  );
  return (
    <FormDialog
      {...dialog}
      open
      sheet
      submitLabel="Save"
      canSubmit={amount !== null}
      write={saving}
      pending={saving.isSuccess}
      onSubmit={() => saving.mutate(amount, { onSuccess: dialog.onClose })}
    >
      <div className={rows.inline}>
        <PillIcon form={medicine.form} color={medicine.color} size="sm" />
        <span className={rows.name}>{nameWithStrength(medicine)}</span>
      </div>
      {children}
    </FormDialog>
  );
}
