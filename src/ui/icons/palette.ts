import { categoryColors } from '#/ui/theme/tokenReferences.ts';

/** The index of a record's colour in the palette; null is neutral. */
export type ColorIndex = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7;

export const colorIndexes: readonly ColorIndex[] = [0, 1, 2, 3, 4, 5, 6, 7];

/** A colour as stored in records: an index, the same as a string, or one of the palette's names. */
export type ColorValue = number | string | null | undefined;

const colorNames = ['purple', 'orange', 'teal', 'amber', 'rose', 'moss', 'sky'];

export function paletteIndex(value: ColorValue): ColorIndex | null {
  if (typeof value !== 'string') return colorIndexes.find((index) => index === value) ?? null;
  const text = value.trim().toLowerCase();
  const index = /^\d+$/.test(text) ? Number(text) : colorNames.indexOf(text);
  return colorIndexes.find((known) => known === index) ?? null;
}

/** The theme's colour for a stored one; undefined if neutral. */
export function paletteColor(value: ColorValue): string | undefined {
  const index = paletteIndex(value);
  return index === null ? undefined : categoryColors[index];
}

/** The string form in which some records store a colour. */
export function paletteKey(index: ColorIndex | null): string {
  return index === null ? 'neutral' : String(index);
}
