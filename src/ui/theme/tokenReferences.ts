/** References to the theme's tokens for values set directly while drawing; they follow a theme switch. */
export const spacingScale = {
  1: '4px',
  2: '8px',
  3: '12px',
  4: '16px',
  5: '20px',
  6: '24px',
  8: '32px',
  10: '40px',
  11: '44px',
  12: '48px',
  14: '56px',
  16: '64px',
  20: '80px',
  24: '96px',
  28: '112px',
  40: '160px',
} as const;

export const fontSizeTokens = { base: '16px' } as const;
export const lineHeightTokens = { relaxed: 1.625 } as const;
export const radiusTokens = { lg: '12px' } as const;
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
