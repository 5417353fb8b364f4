/** A typed number of 0 or more, with a point or a comma: null when empty, NaN when it is none. */
export function typedNumber(text: string): number | null {
  const typed = text.trim().replace(',', '.');
  if (typed === '') return null;
  const value = /^(\d+\.?\d*|\.\d+)$/.test(typed) ? Number(typed) : Number.NaN;
  return Number.isFinite(value) ? value : Number.NaN;
}

/** What a number's field starts with. */
export const numberText = (value: number | null | undefined): string => String(value ?? '');
