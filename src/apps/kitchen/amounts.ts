import { readNumber } from '#/ui/fields/numberRange.ts';
import type { GroceryQuantity, GroceryUnit } from './records.ts';

/** The displayed amount, with at most two decimals: 1.5, 0.33. */
const shownAmount = (amount: number): number => Number(amount.toFixed(2));

/** Whether an amount would be displayed as 0. */
export const isNothing = (amount: number): boolean => shownAmount(amount) === 0;

/**
 * How much is taken when `wanted` is used of what is held. This is everything if that is the displayed
 * amount, or if the rest would be displayed as 0. Null if there isn't enough.
 */
export function takenOf(held: number, wanted: number): number | null {
  if (held > 0 && isNothing(held - wanted)) return held;
  return wanted <= shownAmount(held) ? Math.min(wanted, held) : null;
}

/** "1.5 kg", "2 piece"; an empty text without an amount. */
export function formatGroceryAmount(quantity: GroceryQuantity | null | undefined): string {
  return quantity?.amount == null ? '' : formatAmountWithUnit(quantity.amount, quantity.unit);
}

export function formatAmountWithUnit(amount: number | null, unit: GroceryUnit): string {
  return amount === null ? unit : `${shownAmount(amount)} ${unit}`;
}

export const amountOrNotSet = (quantity: GroceryQuantity | null | undefined): string =>
  formatGroceryAmount(quantity) || 'Amount not set';

/** The typed number, with a comma or a point. Null unless it is a number of 0 or more. */
export function parseNonNegativeNumber(typed: string): number | null {
  const number = readNumber(typed);
  return number !== undefined && number >= 0 ? Math.abs(number) : null;
}

export const parsePositiveNumber = (typed: string): number | null =>
  parseNonNegativeNumber(typed) || null;

/** A typed price or daily goal. More than two decimals are refused: "1,234" may be more than a thousand. */
export const parseTwoDecimals = (typed: string): number | null =>
  /[.,]\d{3}/.test(typed) ? null : parseNonNegativeNumber(typed);

/** The whole number that a text starts with: 2 for "2.5", 4 for "4-6". Null if there is none, or if it is negative. */
export function parseWholeNumber(typed: string): number | null {
  // "1 200" is not 1, nor is "1,200".
  const number = Number.parseInt(typed.replace(/(?<=\d)[\s.,](?=\d{3}(?!\d))/g, ''), 10);
  return number >= 0 ? Math.abs(number) : null;
}

/** An amount in euros, either as the server sends it, "3.50", or as a number. */
export type Euros = string | number;

/** The English format of a country that uses the euro, "€3.50", whatever the browser's own language. */
const euroFormat = new Intl.NumberFormat('en-IE', { style: 'currency', currency: 'EUR' });

export function formatEuro(euros: Euros | null | undefined): string {
  const isNumber = euros != null && euros !== '' && Number.isFinite(Number(euros));
  return isNumber ? euroFormat.format(toCents(euros) / 100) : '—';
}

/** Money is only added and subtracted in cents. Missing amounts count as 0. */
export function toCents(euros: Euros | null | undefined): number {
  // 1.005 × 100 is slightly less than 100.5.
  return Math.round(Number((Number(euros) * 100).toPrecision(15))) || 0;
}

export function sumEuros(amounts: readonly (Euros | null | undefined)[]): number {
  return amounts.reduce<number>((cents, euros) => cents + toCents(euros), 0) / 100;
}

/** Euros in the format that is sent: "3.50". */
export const euroText = (euros: Euros): string => (toCents(euros) / 100).toFixed(2);
