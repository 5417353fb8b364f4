/*
 * Offers the two choices that make up a medicine's look, its shape and its colour. Both are
 * controlled: the value comes from the caller and goes back through `onChange`.
 */
import { useId } from 'react';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { categoryColors } from '#/ui/theme/tokenReferences.ts';
import styles from './LookPickers.module.css';
import { pillColor } from './PillIcon.tsx';
import type { MedicineForm } from './records.ts';
import rows from './rows.module.css';

interface PickerProps<Value> {
  value: Value;
  onChange: (value: Value) => void;
}

export const medicineForms = [
  { value: 'tablet', label: 'Tablet' },
  { value: 'capsule', label: 'Capsule' },
  { value: 'softgel', label: 'Softgel' },
  { value: 'drops', label: 'Drops' },
  { value: 'other', label: 'Other' },
] as const;

export function MedicineShapePicker(choice: PickerProps<MedicineForm>) {
  return (
    <ChoiceButtons label="Shape" options={medicineForms} className={rows.oneRow} {...choice} />
  );
}

/**
 * The value is an index into `categoryColors`, but the checked swatch is found by colour through
 * `pillColor`. An index past the end therefore still checks one: with 8 colours, 9 checks "Colour
 * 2".
 */
export function MedicineColourPicker({ value, onChange }: PickerProps<number>) {
  // Radios with the same name form one group, so each picker needs its own; otherwise two on a
  // page would uncheck each other.
  const name = useId();
  return (
    <div role="radiogroup" aria-label="Colour" className={styles.swatches}>
      {categoryColors.map((colour, index) => (
        <input
          key={colour}
          type="radio"
          name={name}
          className={styles.swatch}
          style={{ color: colour }}
          aria-label={`Colour ${index + 1}`}
          checked={colour === pillColor(value)}
          onChange={() => onChange(index)}
        />
      ))}
    </div>
  );
}
