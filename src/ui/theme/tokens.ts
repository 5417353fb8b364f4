/**
 * The design tokens of both themes: the only source of every colour, length, font and duration. The
 * build also writes the colours into the start page.
 */
export interface ThemeTokens {
  /**
   * Each key ends up in a custom property, such as `--color-bgSubtle`. The type allows any name,
   * so a misspelt or forgotten token is not a type error.
   */
  colors: Record<string, string>;
  spacing: Record<string, string>;
  typography: {
    fontFamilies: Record<string, string>;
    fontSizes: Record<string, string>;
    fontWeights: Record<string, number>;
    /**
     * Multiples of the font size, without a unit: 1.5 at 16px gives lines of 24px.
     */
    lineHeights: Record<string, number>;
  };
  radii: Record<string, string>;
  shadows: Record<string, string>;
  motion: { durations: Record<string, string>; easings: Record<string, string> };
}

/**
 * `default` is the light theme. The ids are also stored as the user's preference, so after a
 * rename a stored old id would read as 'system'.
 */
export type ThemeId = 'default' | 'dark';

/**
 * Must stay in step with `themeSchema` in `theme.ts`, which checks a theme before its tokens are
 * applied.
 */
export interface ThemeDefinition {
  id: string;
  name: string;
  version: string;
  author: string;
  description: string;
  compatibility: string;
  preview: { thumbnail?: string | undefined; colors?: string[] | undefined };
  theme: ThemeTokens;
}

/**
 * Multiples of 4px: step 3 gives 12px, step 14 gives 56px, step 40 gives 160px. Above 12 the steps
 * have gaps, so there is no `--spacing-13`. Step 0 gives a plain 0.
 */
const spacingSteps = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 14, 16, 20, 24, 28, 32, 36, 40];

/**
 * Both themes spread this object, so they hold the same nested groups, and changing one in place
 * would change it for both. The `slow` duration is repeated in `durationTokens` of
 * `tokenReferences.ts` and has to change with it.
 */
const sharedTokens = {
  spacing: Object.fromEntries(spacingSteps.map((step) => [step, step ? `${step * 4}px` : '0'])),
  typography: {
    fontFamilies: {
      sans: '"Inter Variable", "Inter", -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, "Helvetica Neue", Arial, sans-serif',
      display: '"Fraunces Variable", "Fraunces", Georgia, serif',
      mono: '"JetBrains Mono Variable", "JetBrains Mono", "Fira Code", Consolas, monospace',
    },
    fontSizes: {
      xs: '12px',
      sm: '14px',
      base: '16px',
      lg: '18px',
      xl: '20px',
      '2xl': '24px',
      '3xl': '30px',
      '4xl': '36px',
      '5xl': '48px',
      '6xl': '60px',
    },
    fontWeights: { normal: 400, medium: 500, semibold: 600, bold: 700 },
    lineHeights: { none: 1, tight: 1.25, snug: 1.375, normal: 1.5, relaxed: 1.625, loose: 2 },
  },
  radii: {
    none: '0',
    sm: '4px',
    base: '6px',
    md: '8px',
    lg: '12px',
    xl: '16px',
    '2xl': '24px',
    full: '9999px',
  },
  motion: {
    durations: { fast: '150ms', normal: '300ms', slow: '500ms' },
    easings: {
      easeIn: 'cubic-bezier(0.4, 0, 1, 1)',
      easeOut: 'cubic-bezier(0, 0, 0.2, 1)',
      easeInOut: 'cubic-bezier(0.4, 0, 0.2, 1)',
      linear: 'linear',
    },
  },
} satisfies Omit<ThemeTokens, 'colors' | 'shadows'>;

/**
 * The names must match those of `darkTokens`: a switch overwrites properties without removing any,
 * so a colour found just here would keep its light value in the dark theme. The names in
 * `tokenReferences.ts` need an entry too. The eight categories are picked by index, so reordering
 * their values would recolour existing records.
 */
export const lightTokens: ThemeTokens = {
  ...sharedTokens,
  colors: {
    bg: '#ffffff',
    bgSubtle: '#f7f7f8',
    bgMuted: '#ececf0',
    fg: '#17171a',
    fgSubtle: '#55555f',
    fgMuted: '#8f8f99',
    primary: '#5a45e0',
    primaryHover: '#4b36c7',
    primaryActive: '#3d2bb0',
    primarySubtle: '#f0edf9',
    secondary: '#557a2c',
    secondaryHover: '#44622a',
    secondaryActive: '#384f25',
    secondarySubtle: '#f5f8ee',
    secondaryFg: '#ffffff',
    danger: '#ef4444',
    dangerHover: '#dc2626',
    dangerActive: '#b91c1c',
    dangerSubtle: '#fee2e2',
    success: '#10b981',
    successHover: '#059669',
    successActive: '#047857',
    successSubtle: '#d1fae5',
    warning: '#f59e0b',
    warningHover: '#d97706',
    warningActive: '#b45309',
    warningSubtle: '#fef3c7',
    info: '#3b82f6',
    infoHover: '#2563eb',
    infoActive: '#1d4ed8',
    infoSubtle: '#dbeafe',
    border: '#e4e4e9',
    borderSubtle: '#efeff2',
    overlay: 'rgba(0, 0, 0, 0.5)',
    category0: '#6250d6',
    category1: '#eb6834',
    category2: '#1baf7a',
    category3: '#eda100',
    category4: '#e87ba4',
    category5: '#008300',
    category6: '#2a78d6',
    category7: '#e34948',
    transparent: 'transparent',
  },
  shadows: {
    none: 'none',
    sm: '0 1px 2px 0 rgba(23, 23, 26, 0.05)',
    base: '0 1px 3px 0 rgba(23, 23, 26, 0.1), 0 1px 2px -1px rgba(23, 23, 26, 0.1)',
    md: '0 4px 6px -1px rgba(23, 23, 26, 0.1), 0 2px 4px -2px rgba(23, 23, 26, 0.1)',
    lg: '0 10px 15px -3px rgba(23, 23, 26, 0.1), 0 4px 6px -4px rgba(23, 23, 26, 0.1)',
    xl: '0 20px 25px -5px rgba(23, 23, 26, 0.1), 0 8px 10px -6px rgba(23, 23, 26, 0.1)',
    '2xl': '0 25px 50px -12px rgba(23, 23, 26, 0.25)',
    inner: 'inset 0 2px 4px 0 rgba(23, 23, 26, 0.05)',
  },
};

/**
 * Hover and active colours don't follow one direction here: `primary` gets lighter, from #9384fb
 * to #b8adff, while `danger` gets darker, from #f87171 to #dc2626. In the light theme both get
 * darker. `secondaryFg` is dark instead of white, and the shadows are black, with more opacity
 * than the light ones except for `2xl`.
 */
export const darkTokens: ThemeTokens = {
  ...sharedTokens,
  colors: {
    bg: '#0d0d0f',
    bgSubtle: '#161618',
    bgMuted: '#232327',
    fg: '#ececee',
    fgSubtle: '#a0a0aa',
    fgMuted: '#6c6c77',
    primary: '#9384fb',
    primaryHover: '#a698ff',
    primaryActive: '#b8adff',
    primarySubtle: '#26232f',
    secondary: '#93b55e',
    secondaryHover: '#b3cd86',
    secondaryActive: '#6f9440',
    secondarySubtle: '#17240f',
    secondaryFg: '#17240f',
    danger: '#f87171',
    dangerHover: '#ef4444',
    dangerActive: '#dc2626',
    dangerSubtle: '#7f1d1d',
    success: '#34d399',
    successHover: '#10b981',
    successActive: '#059669',
    successSubtle: '#064e3b',
    warning: '#fbbf24',
    warningHover: '#f59e0b',
    warningActive: '#d97706',
    warningSubtle: '#78350f',
    info: '#60a5fa',
    infoHover: '#3b82f6',
    infoActive: '#2563eb',
    infoSubtle: '#1e3a8a',
    border: '#26262b',
    borderSubtle: '#1c1c20',
    overlay: 'rgba(0, 0, 0, 0.75)',
    category0: '#9085e9',
    category1: '#d95926',
    category2: '#199e70',
    category3: '#c98500',
    category4: '#d55181',
    category5: '#0ca30c',
    category6: '#3987e5',
    category7: '#e66767',
    transparent: 'transparent',
  },
  shadows: {
    none: 'none',
    sm: '0 1px 2px 0 rgba(0, 0, 0, 0.1)',
    base: '0 1px 3px 0 rgba(0, 0, 0, 0.15), 0 1px 2px -1px rgba(0, 0, 0, 0.15)',
    md: '0 4px 6px -1px rgba(0, 0, 0, 0.15), 0 2px 4px -2px rgba(0, 0, 0, 0.15)',
    lg: '0 10px 15px -3px rgba(0, 0, 0, 0.2), 0 4px 6px -4px rgba(0, 0, 0, 0.2)',
    xl: '0 20px 25px -5px rgba(0, 0, 0, 0.2), 0 8px 10px -6px rgba(0, 0, 0, 0.2)',
    '2xl': '0 25px 50px -12px rgba(0, 0, 0, 0.25)',
    inner: 'inset 0 2px 4px 0 rgba(0, 0, 0, 0.1)',
  },
};

/**
 * `applyTheme` picks this theme by the resolved preference and doesn't read the `id` here. The
 * preview repeats `bg`, `fg`, `primary`, `success` and `danger` as literals, so a changed colour
 * has to be copied there.
 */
export const defaultTheme: ThemeDefinition = {
  id: 'default',
  name: 'Default Theme',
  version: '1.0.0',
  author: 'Ostrel Team',
  description: 'Default light theme for Ostrel UI',
  compatibility: '>=1.0.0',
  preview: { colors: ['#ffffff', '#17171a', '#5a45e0', '#10b981', '#ef4444'] },
  theme: lightTokens,
};

/**
 * The preview lists the same five colours in the same order, with their dark values.
 */
export const darkTheme: ThemeDefinition = {
  id: 'dark',
  name: 'Dark Theme',
  version: '1.0.0',
  author: 'Ostrel Team',
  description: 'Dark theme for Ostrel UI',
  compatibility: '>=1.0.0',
  preview: { colors: ['#0d0d0f', '#ececee', '#9384fb', '#34d399', '#f87171'] },
  theme: darkTokens,
};
