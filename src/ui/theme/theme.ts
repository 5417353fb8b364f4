/*
 * Keeps the chosen theme in one module-level state and writes its tokens to the root element as
 * CSS custom properties. Switching, a change of the system's scheme and a storage event from
 * another window lead to `applyTheme`, which resolves the preference, validates the theme, writes
 * it and then tells the subscribers. Components read the state through `useTheme`. Until
 * `startThemeSync` or `switchTheme` has run, the state holds its defaults, but no tokens have been
 * written from here.
 */
import { useLayoutEffect, useSyncExternalStore } from 'react';
import * as z from 'zod/mini';
import { darkTheme, defaultTheme, type ThemeDefinition, type ThemeId } from './tokens.ts';

export type ThemePreference = 'system' | ThemeId;

export interface ThemeState {
  preference: ThemePreference;
  themeId: ThemeId;
}

/** The start page reads the same key before any module has loaded. */
export const themePreferenceKey = 'ostrel-ui-theme';

/**
 * `switchTheme` accepts just the ids listed here, but `readThemePreference` has its own check, so
 * a new theme needs a change in both.
 */
export const themeOptions: readonly { id: ThemePreference; name: string }[] = [
  { id: 'system', name: 'System default' },
  { id: 'default', name: 'Light mode' },
  { id: 'dark', name: 'Dark mode' },
];

const texts = z.record(z.string(), z.string());
const numbers = z.record(z.string(), z.number());

/**
 * Token names aren't checked, just the groups and the value types: a theme without `bg` would
 * pass, one with a numeric colour would not.
 */
const themeSchema = z.object({
  id: z.string(),
  name: z.string(),
  version: z.string(),
  author: z.string(),
  description: z.string(),
  compatibility: z.string(),
  preview: z.object({
    thumbnail: z.optional(z.url()),
    colors: z.optional(z.array(z.string())),
  }),
  theme: z.object({
    colors: texts,
    spacing: texts,
    typography: z.object({
      fontFamilies: texts,
      fontSizes: texts,
      fontWeights: numbers,
      lineHeights: numbers,
    }),
    radii: texts,
    shadows: texts,
    motion: z.object({ durations: texts, easings: texts }),
  }),
});

/**
 * Replaced as a whole, never mutated: `useSyncExternalStore` notices a change by comparing the
 * object's identity.
 */
let themeState: ThemeState = { preference: 'system', themeId: 'default' };
const subscribers = new Set<() => void>();

export function useTheme() {
  const state = useSyncExternalStore(subscribe, () => themeState);
  return {
    preference: state.preference,
    currentThemeId: state.themeId,
    switchTheme,
    availableThemes: themeOptions,
  };
}

/**
 * Applies the stored theme before the first frame, and follows changes of the system and in other
 * windows.
 */
export function useThemeSync(): void {
  useLayoutEffect(startThemeSync, []);
}

export function switchTheme(value: string): void {
  if (!isPreference(value)) return;
  try {
    localStorage.setItem(themePreferenceKey, value);
  } catch {
    // Without storage, the choice still applies, but is not remembered.
  }
  // A storage event doesn't reach the window that wrote the value, so this one applies it itself.
  applyTheme(value);
}

export function startThemeSync(): () => void {
  applyTheme(readThemePreference());
  const systemScheme = matchMedia('(prefers-color-scheme: dark)');
  const followSystem = () => {
    if (themeState.preference === 'system') applyTheme('system');
  };
  const followWindows = (event: StorageEvent) => {
    // The key is null when the whole storage was cleared; the preference then reads as 'system'.
    if (event.key === null || event.key === themePreferenceKey) applyTheme(readThemePreference());
  };
  systemScheme.addEventListener('change', followSystem);
  window.addEventListener('storage', followWindows);
  return () => {
    systemScheme.removeEventListener('change', followSystem);
    window.removeEventListener('storage', followWindows);
  };
}

export function applyTheme(preference: ThemePreference): void {
  const themeId = resolveThemeId(preference);
  const checked = validateTheme(themeId === 'dark' ? darkTheme : defaultTheme);
  // A theme that fails validation leaves the document and the state as they were.
  if (!checked.success) return;
  const root = document.documentElement;
  // All at once: halfway from one theme to the other, text would be unreadable.
  root.dataset.changesTheme = '';
  applyThemeTokens(checked.theme);
  root.dataset.theme = themeId;
  root.style.colorScheme = themeId === 'dark' ? 'dark' : 'light';
  // Measuring makes the browser compute the new styles while the attribute is still set; otherwise
  // setting and deleting it would go unnoticed.
  root.getBoundingClientRect();
  delete root.dataset.changesTheme;
  // Checked after writing: on the first call the state may already equal 'system' and 'default'
  // though the tokens aren't written yet.
  if (preference === themeState.preference && themeId === themeState.themeId) return;
  themeState = { preference, themeId };
  for (const tell of subscribers) tell();
}

export function readThemePreference(): ThemePreference {
  try {
    const stored = localStorage.getItem(themePreferenceKey);
    return stored === 'default' || stored === 'dark' ? stored : 'system';
  } catch {
    return 'system';
  }
}

export function resolveThemeId(preference: ThemePreference): ThemeId {
  if (preference !== 'system') return preference;
  return matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'default';
}

export function validateTheme(
  record: unknown,
): { success: true; theme: ThemeDefinition } | { success: false; errors: string[] } {
  const result = themeSchema.safeParse(record);
  if (result.success) return { success: true, theme: result.data };
  return {
    success: false,
    errors: result.error.issues.map((issue) => `${issue.path.join('.')}: ${issue.message}`),
  };
}

/**
 * Group and token name form the property, so `bg` in `colors` becomes `--color-bg`. Properties are
 * overwritten but not removed, so both themes need the same names.
 */
export function applyThemeTokens({ theme }: ThemeDefinition): void {
  if (typeof document === 'undefined') return;
  const { style } = document.documentElement;
  const groups: [string, Record<string, string | number>][] = [
    ['color', theme.colors],
    ['spacing', theme.spacing],
    ['font-family', theme.typography.fontFamilies],
    ['font-size', theme.typography.fontSizes],
    ['font-weight', theme.typography.fontWeights],
    ['line-height', theme.typography.lineHeights],
    ['radius', theme.radii],
    ['shadow', theme.shadows],
    ['duration', theme.motion.durations],
    ['easing', theme.motion.easings],
  ];
  for (const [group, tokens] of groups) {
    for (const [name, value] of Object.entries(tokens)) {
      style.setProperty(`--${group}-${name}`, String(value));
    }
  }
}

function isPreference(value: string): value is ThemePreference {
  return themeOptions.some((option) => option.id === value);
}

function subscribe(tell: () => void): () => void {
  subscribers.add(tell);
  return () => subscribers.delete(tell);
}
