/*
 * Offers to turn a remedy into a medicine, through a link that opens a dialog. The dialog starts
 * from the remedy's name and an amount of 1, checks the draft as it is typed, and sends the
 * trimmed values with `useKeepAsMedicine`. The link is inert while this remedy is being kept,
 * which prevents a second request for it.
 */
import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { parseQuarter } from '../../medicines/amounts.ts';
import { medicineForms } from '../../medicines/LookPickers.tsx';
import { useIsBeingKept, useKeepAsMedicine } from '../../remedies/client.ts';
import type { Remedy } from '../../remedies/records.ts';

export interface KeepAsMedicineProps {
  symptomUuid: string;
  remedy: Remedy;
}

/** Turns a remedy in the user's own words into a medicine. */
export function KeepAsMedicine(props: KeepAsMedicineProps) {
  const [isOpen, setIsOpen] = useState(false);
  // The dialog is mounted only while open, so its hooks start anew with each opening.
  return (
    <>
      <button
        type="button"
        className={forms.linkButton}
        inert={useIsBeingKept(props.remedy.uuid)}
        onClick={() => setIsOpen(true)}
      >
        Keep {props.remedy.name} as a medicine
      </button>
      {isOpen && <MedicineDialog {...props} onClose={() => setIsOpen(false)} />}
    </>
  );
}

function MedicineDialog({
  symptomUuid,
  remedy,
  onClose,
}: KeepAsMedicineProps & { onClose(): void }) {
  // The amount is text while it is edited, so that a half-typed number can stand in the box.
  // `keptAs` contains the remedy's uuid, which separates the drafts of different remedies.
  const form = useForm(
    {
      name: remedy.name,
      strength: '',
      form: 'tablet',
      amount: '1',
    },
    { keptAs: `medicine of ${remedy.uuid}` },
  );
  const { draft, change } = form;
  // Gets the form as well as the remedy, as the draft belongs to this request.
  const keeping = useKeepAsMedicine(symptomUuid, remedy.uuid, { form });
  const name = draft.name.trim();
  // Text that `parseQuarter` gives no number for counts as 0, which the next line refuses.
  const amount = parseQuarter(draft.amount) ?? 0;
  // More than 0 and up to 100: an amount of 100 can be submitted, while 0 and 101 disable the
  // button and bring up the hint.
  const isAmount = amount > 0 && amount <= 100;
  // A strength of nothing but spaces is sent as null, not as an empty text. `onClose` is handed to
  // the mutation and not called on submit, so closing is left to it.
  return (
    <FormDialog
      open
      title="Keep as a medicine"
      submitLabel="Add medicine"
      canSubmit={Boolean(name) && isAmount}
      hint={!isAmount && 'Units go from 0.25 to 100, in steps of 0.25.'}
      saving={keeping}
      onSubmit={() =>
        keeping.mutate(
          { name, strength: draft.strength.trim() || null, form: draft.form, amount },
          onClose,
        )
      }
      onClose={onClose}
    >
      <TextInput
        label="Name"
        required
        maxLength={120}
        value={draft.name}
        onChange={(name) => change({ name })}
      />
      <TextInput
        label="Tablet strength"
        placeholder="e.g. 500 mg"
        maxLength={60}
        value={draft.strength}
        onChange={(strength) => change({ strength })}
      />
      <div className={forms.formRow}>
        <Select
          label="Form"
          options={medicineForms}
          value={draft.form}
          onChange={(form) => change({ form })}
        />
        <NumberInput
          label="Units per recorded use"
          value={draft.amount}
          onChange={(amount) => change({ amount })}
        />
      </div>
    </FormDialog>
  );
}
