/*
 * Builds an AdminTable column from a name and a getter that reads the number from a row.
 */
import type { Column } from '../AdminTable.tsx';
import { formatCount } from './figures.ts';

/** A column of whole numbers. */
export const countColumn = <Row>(name: string, countOf: (row: Row) => number): Column<Row> => ({
  name,
  cell: (row) => formatCount(countOf(row)),
  isFigure: true,
});
