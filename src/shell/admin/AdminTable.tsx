/*
 * Renders any kind of row as a table from a list of column descriptions. Each column turns a row
 * into a cell, so the table itself knows nothing about the data.
 */
import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './AdminTable.module.css';

interface AdminTableProps<Row> {
  label: string;
  columns: readonly Column<Row>[];
  rows: readonly Row[];
  /**
   * Must be unique among the rows and stay the same for a row, as it is the React key.
   */
  keyOf: (row: Row) => string;
  /** Shown instead of the table if it has no rows. */
  emptyText?: string;
  /** On a phone, shows each row as a card with labelled values. */
  cardsOnPhone?: boolean;
}

export interface Column<Row> {
  /**
   * Serves as the heading, the React key and the cell's `data-name`, so two columns of a table
   * must not share one.
   */
  name: string;
  cell: (row: Row) => ReactNode;
  /** Numbers are aligned to the right. */
  isFigure?: boolean;
}

export function AdminTable<Row>({
  label,
  columns,
  rows,
  keyOf,
  emptyText,
  cardsOnPhone = false,
}: AdminTableProps<Row>) {
  // Without an `emptyText`, an empty list still gives a table with its headings.
  if (emptyText && rows.length === 0) return <p className={styles.empty}>{emptyText}</p>;
  const styleOf = (column: Column<Row>) => (column.isFigure ? styles.figure : undefined);
  return (
    <table aria-label={label} className={classes(styles.table, cardsOnPhone && styles.cards)}>
      <thead>
        <tr>
          {columns.map((column) => (
            <th key={column.name} scope="col" className={styleOf(column)}>
              {column.name}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <tr key={keyOf(row)}>
            {columns.map((column) => (
              <td key={column.name} data-name={column.name} className={styleOf(column)}>
                {column.cell(row)}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
