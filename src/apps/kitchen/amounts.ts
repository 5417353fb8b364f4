import type { GroceryQuantity, GroceryUnit } from './records.ts';

/** As it is shown, with at most two decimals: 1.5, 0.33. */
const shownAmount = (amount: number): number => Number(amount.toFixed(2));

/** What would be shown as 0 counts as none. */
export const isNothing = (amount: number): boolean => shownAmount(amount) === 0;

/**
 * How much goes when `wanted` is used of what is held: all of it when that is what is shown, or when
 * nothing would be shown of the rest. Null when there is less.
 */
export function takenOf(held: number, wanted: number): number | null {
  if (held > 0 && isNothing(held - wanted)) return held;
  return wanted <= shownAmount(held) ? Math.min(wanted, held) : null;
}

/** "1.5 kg", "2 piece"; the empty text without an amount. */
export function formatGroceryAmount(quantity: GroceryQuantity | null | undefined): string {
  return quantity?.amount == null ? '' : formatAmountWithUnit(quantity.amount, quantity.unit);
}

export function formatAmountWithUnit(amount: number | null, unit: GroceryUnit): string {
  return amount === null ? unit : `${shownAmount(amount)} ${unit}`;
}

export const amountOrNotSet = (quantity: GroceryQuantity | null | undefined): string =>
  formatGroceryAmount(quantity) || 'Amount not set';

/** What was typed, with a comma or a point; null unless it is a number of 0 or more. */
export function parseNonNegativeNumber(typed: string): number | null {
  const number = typed.trim() ? Number(typed.replace(',', '.')) : Number.NaN;
  return Number.isFinite(number) && number >= 0 ? Math.abs(number) : null;
}

export const parsePositiveNumber = (typed: string): number | null =>
  parseNonNegativeNumber(typed) || null;

/** The whole number that a text begins with: 2 of "2.5". Null for none, or a negative one. */
export function parseWholeNumber(typed: string): number | null {
  const number = Number.parseInt(typed, 10);
  return number >= 0 ? Math.abs(number) : null;
}

/** Euros as the server writes them, "3.50", or as a number. */
export type Euros = string | number;

/** English as written where the euro is used: "€3.50", whatever the browser's own language. */
const euroFormat = new Intl.NumberFormat('en-IE', { style: 'currency', currency: 'EUR' });

export function formatEuro(euros: Euros | null | undefined): string {
  const isNumber = euros != null && euros !== '' && Number.isFinite(Number(euros));
  return isNumber ? euroFormat.format(toCents(euros) / 100) : '—';
}

/** Money is added and subtracted in cents only. What is missing counts as nothing. */
export function toCents(euros: Euros | null | undefined): number {
  // 1.005 × 100 is a hair under 100.5.
  return Math.round(Number((Number(euros) * 100).toPrecision(15))) || 0;
}

export function sumEuros(amounts: readonly (Euros | null | undefined)[]): number {
  return amounts.reduce<number>((cents, euros) => cents + toCents(euros), 0) / 100;
}

/** Euros as they are sent: "3.50". */
export const euroText = (euros: Euros): string => (toCents(euros) / 100).toFixed(2);
