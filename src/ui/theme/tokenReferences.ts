/** References to the theme's tokens, for values set while rendering; they follow a theme switch. */
export const durationTokens = { slow: '500ms' } as const;

const colorNames = [
  'bg',
  'bgSubtle',
  'bgMuted',
  'fg',
  'fgSubtle',
  'fgMuted',
  'primary',
  'danger',
  'dangerSubtle',
  'success',
  'warning',
  'info',
  'border',
  'borderSubtle',
  'category0',
  'category1',
  'category2',
  'category3',
  'category4',
  'category5',
  'category6',
  'category7',
] as const;

export type ColorToken = (typeof colorNames)[number];

export const colorTokens = Object.fromEntries(
  colorNames.map((name) => [name, `var(--color-${name})`]),
) as Record<ColorToken, string>;

/** The palette in the order of a record's colour index. */
export const categoryColors = [
  colorTokens.category0,
  colorTokens.category1,
  colorTokens.category2,
  colorTokens.category3,
  colorTokens.category4,
  colorTokens.category5,
  colorTokens.category6,
  colorTokens.category7,
] as const;
