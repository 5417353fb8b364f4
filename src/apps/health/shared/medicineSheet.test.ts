/*
 * Checks which medicine sheet an address opens.
 */
import { expect, test } from 'vitest';
import { parseMedicineSheet } from './medicineSheet.ts';

// Precedence follows `medicineSheetParams`, not the address, and an empty value is passed over.
test.each([
  ['?date=2026-03-01', null],
  ['?pack=b&medicine=new', { kind: 'form' }],
  ['?medicine=a', { kind: 'form', uuid: 'a' }],
  ['?count=c&pack=b', { kind: 'pack', uuid: 'b' }],
  ['?medicine=&count=c', { kind: 'count', uuid: 'c' }],
])('the sheet of %s', (search, sheet) => {
  expect(parseMedicineSheet(search)).toEqual(sheet);
});
