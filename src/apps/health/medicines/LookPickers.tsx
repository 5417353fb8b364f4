import { useId } from 'react';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { categoryColors } from '#/ui/theme/tokenReferences.ts';
import styles from './LookPickers.module.css';
import { pillColor } from './PillIcon.tsx';
import type { MedicineForm } from './records.ts';
import rows from './rows.module.css';

interface PickerProps<Value> {
  value: Value;
  disabled?: boolean;
  onChange: (value: Value) => void;
}

const medicineForms = [
  { value: 'tablet', label: 'Tablet' },
  { value: 'capsule', label: 'Capsule' },
  { value: 'softgel', label: 'Softgel' },
  { value: 'drops', label: 'Drops' },
  { value: 'other', label: 'Other' },
] as const;

export function MedicineShapePicker({ disabled, ...choice }: PickerProps<MedicineForm>) {
  return (
    <ChoiceButtons
      label="Shape"
      options={medicineForms}
      className={rows.oneRow}
      busy={disabled}
      {...choice}
    />
  );
}

export function MedicineColourPicker({ value, disabled, onChange }: PickerProps<number>) {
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
          // Not `disabled`, so that the arrow keys continue from here once it is saved.
          aria-disabled={disabled || undefined}
          checked={colour === pillColor(value)}
          onChange={() => disabled || onChange(index)}
        />
      ))}
    </div>
  );
}
