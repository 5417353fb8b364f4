/*
 * Lists the selectable themes in display order, with label and icon; the light theme has the id
 * 'default'.
 */
import { type LucideIcon, Monitor, Moon, Sun } from 'lucide-react';
import type { ThemePreference } from '#/ui/theme/theme.ts';

export const themeChoices: readonly { id: ThemePreference; label: string; icon: LucideIcon }[] = [
  { id: 'system', label: 'System', icon: Monitor },
  { id: 'default', label: 'Light', icon: Sun },
  { id: 'dark', label: 'Dark', icon: Moon },
];
