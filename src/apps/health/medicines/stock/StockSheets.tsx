/*
 * Holds the two dialogs that change a medicine's stock: one adds a pack to it, the other replaces
 * the count. Both keep the input as text in a form and parse it on each render, and the parsed
 * number decides whether the dialog can be submitted. They share one frame, which shows the
 * medicine above the fields, and one toast, which tells the resulting stock. The close callback is
 * handed over with the mutation, not called directly on submit.
 */
import { Minus, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { type DialogSave, FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import { amountText, numberText, parseCount, unitWord } from '../amounts.ts';
import { useAddPack, useCorrectCount } from '../client.ts';
import { FieldGroup } from '../editor/formPieces.tsx';
import { PillIcon } from '../PillIcon.tsx';
import type { Medicine, MedicineWithHistory } from '../records.ts';
import rows from '../rows.module.css';
import { afterSavingText, packSizeChoices, stockCountText, typedStock } from './stockTexts.ts';

interface SheetProps {
  medicine: MedicineWithHistory;
  onClose: () => void;
}

export function AddPackSheet({ medicine, onClose }: SheetProps) {
  // The field opens with the size of the last pack, or 30 if none is known. The key holds the
  // medicine's uuid, so drafts for two medicines do not share one.
  const form = useForm(
    { text: numberText(medicine.pack_size ?? 30) },
    { keptAs: `pack of ${medicine.uuid}` },
  );
  const { text } = form.draft;
  const setText = (typed: string) => form.change({ text: typed });
  const saving = useAddPack(medicine, { form, onSaved: useStockToast() });
  // Null and 0 are both treated as no amount: the dialog cannot be submitted and the line about
  // the stock after saving is hidden. While the text is unreadable, the unit word is chosen as for
  // 2.
  const amount = parseCount(text);
  // Steps start from the parsed amount, or from 0 if the text is unreadable, and the result is at
  // least 1. So More on an empty field gives 1, and Fewer on 1.5 gives 1 as well.
  const step = (by: number) => setText(numberText(Math.max(1, (amount ?? 0) + by)));
  return (
    <StockDialog
      title="Add a pack"
      hint="Enter how many the pack holds."
      canSubmit={Boolean(amount)}
      saving={saving}
      onSubmit={() => amount && saving.mutate(amount, onClose)}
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
  // A stock that was never counted opens as an empty field, and one below zero opens as 0.
  const form = useForm({ text: typedStock(medicine) });
  const saving = useCorrectCount(medicine, { form, onSaved: useStockToast() });
  // Here 0 is a valid answer, since the shelf may be empty, so the check is against null and not
  // for a truthy value as with a pack.
  const stock = parseCount(form.draft.text);
  return (
    <StockDialog
      title="Correct the count"
      hint="Enter how many are left, in steps of a quarter."
      canSubmit={stock !== null}
      saving={saving}
      onSubmit={() => saving.mutate({ from: { stock: medicine.stock }, to: { stock } }, onClose)}
      medicine={medicine}
      onClose={onClose}
    >
      <FormField
        label="How many are left"
        hint="The correction is kept in the medicine’s stock history."
      >
        <NumberInput value={form.draft.text} onChange={(text) => form.change({ text })} />
      </FormField>
    </StockDialog>
  );
}

/** Says how many there are now. */
function useStockToast() {
  const toast = useToast();
  // The figures come from the medicine passed in after the save, not from the one the sheet was
  // opened with, which still has the old stock.
  return (_sent: unknown, { name, stock, unit }: Medicine) =>
    toast(`${name}: ${stockCountText(stock, unit)}`);
}

interface StockDialogProps extends SheetProps {
  title: string;
  hint: string;
  canSubmit: boolean;
  /**
   * Besides what FormDialog needs, isSuccess is required because StockDialog passes it on as
   * pending, which covers the time between a successful save and the closing of the sheet.
   */
  saving: DialogSave & { isSuccess: boolean };
  onSubmit: () => void;
  children: ReactNode;
}

/**
 * The rest in dialog carries the title, hint, canSubmit, onSubmit and onClose. It is spread first,
 * so the fixed props after it take precedence.
 */
function StockDialog({ medicine, saving, children, ...dialog }: StockDialogProps) {
  return (
    <FormDialog
      {...dialog}
      open
      sheet
      submitLabel="Save"
      saving={saving}
      pending={saving.isSuccess}
    >
      <div className={rows.inline}>
        <PillIcon form={medicine.form} color={medicine.color} size="sm" />
        <span className={rows.name}>{nameWithStrength(medicine)}</span>
      </div>
      {children}
    </FormDialog>
  );
}
