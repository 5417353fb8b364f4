/*
 * Form controls for units, storage places and amounts, which bring their own options so that
 * callers pass just a value and a handler. They hold no state: the amount stays a text as typed,
 * and the caller parses it and passes it back in.
 */
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Select, type SelectProps } from '#/ui/kit/Select.tsx';

import {
  type GroceryUnit,
  groceryUnits,
  type StoragePlace,
  storagePlaces,
  toGroceryUnit,
  toStoragePlace,
} from './records.ts';

/**
 * Takes the options away from the caller and makes the value required.
 */
type ChoiceProps<Value extends string> = Omit<SelectProps<Value>, 'options' | 'value'> & {
  value: Value;
};

/**
 * Units are shown just as they are stored.
 */
const unitOptions = groceryUnits.map((unit) => ({ value: unit, label: unit }));

export function UnitSelect({ value, ...rest }: ChoiceProps<GroceryUnit>) {
  return <Select {...rest} options={unitOptions} value={toGroceryUnit(value)} />;
}

export function PlaceSelect({ value, ...rest }: ChoiceProps<StoragePlace>) {
  return <Select {...rest} options={storagePlaces} value={toStoragePlace(value)} />;
}

export interface AmountAndUnitProps {
  label?: string;
  hint?: string;
  /**
   * Any text, even an empty one, marks the number field as wrong, so leave it undefined while the
   * amount is fine.
   */
  error?: string | undefined;
  /** As typed. */
  amount: string;
  unit: GroceryUnit;
  /**
   * Carries just the field that changed, so the caller must merge it into its own values.
   */
  onChange: (change: { amount: string } | { unit: GroceryUnit }) => void;
}

/** Fields for an amount and its unit, side by side. */
export function AmountAndUnit({
  label = 'Amount',
  hint,
  error,
  amount,
  unit,
  onChange,
}: AmountAndUnitProps) {
  return (
    <div className={forms.amountUnitRow}>
      <FormField label={label} hint={hint} error={error}>
        <NumberInput
          error={error !== undefined}
          value={amount}
          onChange={(typed) => onChange({ amount: typed })}
        />
      </FormField>
      <FormField label="Unit">
        <UnitSelect value={unit} onChange={(chosen) => onChange({ unit: chosen })} />
      </FormField>
    </div>
  );
}
