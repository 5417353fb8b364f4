/*
 * Compares options side by side, with a compact card at the head of each column and a row for each
 * label that compareRows returns. Cells with a text that another option shares get their own
 * style, so that the differences stand out.
 */
import type { CSSProperties } from 'react';
import type { ShoppingOption, ShoppingThing } from '../records.ts';
import { compareRows } from './comparing.ts';
import { OptionCard } from './OptionCard.tsx';
import styles from './OptionCompareTable.module.css';

interface OptionCompareTableProps {
  thing: ShoppingThing;
  options: ShoppingOption[];
  disabled: boolean;
}

/**
 * The cells of a row are in the same order as the options, so the column index finds the option
 * for the key. Sorting or filtering one without the other would mix up the columns. The number of
 * options is passed to the styles as a variable.
 */
export function OptionCompareTable({ thing, options, disabled }: OptionCompareTableProps) {
  return (
    <table
      className={styles.table}
      style={{ '--options': options.length } as CSSProperties}
      aria-label="Options compared"
    >
      <thead>
        <tr>
          <td />
          {options.map((option) => (
            <th key={option.uuid} scope="col">
              <OptionCard thing={thing} option={option} disabled={disabled} compare />
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {compareRows(thing, options).map(({ label, cells }) => (
          <tr key={label}>
            <th scope="row">{label}</th>
            {cells.map(({ text, isShared }, column) => (
              <td key={options[column]?.uuid} className={isShared ? styles.shared : undefined}>
                {text}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
