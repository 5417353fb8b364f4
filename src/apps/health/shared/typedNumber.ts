/** Parses a number of 0 or more, with a point or a comma; null if empty, NaN if invalid. */
export function typedNumber(text: string): number | null {
  const typed = text.trim().replace(',', '.');
  if (typed === '') return null;
  const value = /^(\d+\.?\d*|\.\d+)$/.test(typed) ? Number(typed) : Number.NaN;
  return Number.isFinite(value) ? value : Number.NaN;
}

/** The initial text of a number's field. */
export const numberText = (value: number | null | undefined): string => String(value ?? '');
