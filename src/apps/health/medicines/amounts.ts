import type { Medicine, MedicineUnit } from './records.ts';

/** "½", "1½", "0.25", "3" */
export function amountText(amount: number): string {
  if (amount % 1 === 0.5) return `${Math.floor(amount) || ''}½`;
  return numberText(amount);
}

/** As shown in an input: "1.5" */
export const numberText = (number: number): string => String(Number(number.toFixed(2)));

export const unitWord = (amount: number, { one, many }: MedicineUnit) => (amount > 1 ? many : one);

export const amountWithUnit = (amount: number, unit: MedicineUnit): string =>
  `${amountText(amount)} ${unitWord(amount, unit)}`;

/** "2 tablets · 800 mg", if the strength can be multiplied. */
export function doseAmountText(amount: number, medicine: Pick<Medicine, 'strength' | 'unit'>) {
  const [, each, measure] =
    medicine.strength?.trim().match(/^(\d+(?:\.\d+)?)\s*([a-zµμ]+)$/i) ?? [];
  const units = amountWithUnit(amount, medicine.unit);
  return each ? `${units} · ${Number((Number(each) * amount).toFixed(4))} ${measure}` : units;
}

/**
 * Parses a typed number in steps of a quarter, with a decimal point or comma. More than two decimals are
 * refused: "1,000" is not 1.
 */
export function parseQuarter(text: string): number | null {
  const digits = text.trim().replace(',', '.');
  return /^\d+(\.\d{1,2})?$/.test(digits) && Number.isInteger(Number(digits) * 4)
    ? Number(digits)
    : null;
}

export const largestCount = 100_000;

export function parseCount(text: string): number | null {
  const count = parseQuarter(text);
  return count !== null && count <= largestCount ? count : null;
}

export function parseWholeInRange(text: string, lowest: number, highest: number): number | null {
  const number = Number(text);
  return /^\d+$/.test(text.trim()) && number >= lowest && number <= highest ? number : null;
}
