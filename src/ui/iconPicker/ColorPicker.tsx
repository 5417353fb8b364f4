/*
 * Shows the palette as a row of buttons and reports the pressed one, keeping no choice of its own.
 * The `value` is reduced to a palette index or null, which decides the pressed button; the caller
 * has to pass the new colour back in for the row to change.
 */
import {
  type ColorIndex,
  type ColorValue,
  colorIndexes,
  paletteIndex,
} from '#/ui/icons/palette.ts';
import { categoryColors } from '#/ui/theme/tokenReferences.ts';
import styles from './ColorPicker.module.css';

export interface ColorPickerProps {
  value: ColorValue;
  /**
   * Gets null for the neutral button. Pressing the chosen colour again reports the same index, it
   * doesn't clear it.
   */
  onChange: (color: ColorIndex | null) => void;
  /** Adds an option to leave the icon in the text colour. */
  allowNeutral?: boolean;
  label?: string;
}

/** A row of the palette's colours. */
export function ColorPicker({
  value,
  onChange,
  allowNeutral = true,
  label = 'Icon color',
}: ColorPickerProps) {
  // Null marks the neutral button; without `allowNeutral` no button is marked then. Labels count
  // from one, so index 3 is announced as "Color 4".
  const chosen = paletteIndex(value);
  return (
    <fieldset className={styles.row} aria-label={label}>
      {allowNeutral && (
        <button
          type="button"
          className={styles.neutral}
          aria-label="Default color"
          title="Default"
          aria-pressed={chosen === null}
          onClick={() => onChange(null)}
        />
      )}
      {colorIndexes.map((index) => (
        <button
          key={index}
          type="button"
          className={styles.swatch}
          style={{ backgroundColor: categoryColors[index] }}
          aria-label={`Color ${index + 1}`}
          title={`Color ${index + 1}`}
          aria-pressed={chosen === index}
          onClick={() => onChange(index)}
        />
      ))}
    </fieldset>
  );
}
