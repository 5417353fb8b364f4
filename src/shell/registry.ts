import { Settings } from 'lucide-react';
import { type App, type AppEntry, isUnderPath } from '#/ui/app/app.ts';

export interface Registry {
  appRegistry: readonly AppEntry[];
  /** The app that a path belongs to; Home, Chat and the shell's own pages belong to none. */
  appForPath: (path: string) => AppEntry | undefined;
  /** Whether the view on this path takes the whole screen on a phone. */
  isAppFocused: (path: string, query?: string) => boolean;
}

/** Puts the entries of all apps into their fixed order, whatever order the apps come in. */
export function createRegistry(apps: readonly App[]): Registry {
  const appRegistry = apps
    .flatMap((app) => app.entries)
    .sort((one, other) => registryOrder.indexOf(one.id) - registryOrder.indexOf(other.id));
  const appForPath = (path: string) => appRegistry.find((app) => isUnderPath(path, app.path));
  return {
    appRegistry,
    appForPath,
    isAppFocused: (path, query = '') => appForPath(path)?.isFocused?.(path, query) ?? false,
  };
}

/** The order in which the apps are offered everywhere. */
const registryOrder = [
  'grocery',
  'meals',
  'shopping',
  'notes',
  'journal',
  'watch',
  'jobs',
  'exercise',
  'sleep',
  'water',
  'health',
  'symptoms',
  'medicine',
  'time',
  'wallet',
  'issues',
];

/** Offered after the apps to those who may see it. */
export const adminApp: AppEntry = {
  id: 'admin',
  label: 'Administration',
  path: '/admin',
  icon: Settings,
  // Nobody yet: ['admin'] once its pages are there.
  roles: [],
};

/** The titles of paths whose screens state none; the longest one above a path counts. */
export const routeTitles: Readonly<Record<string, string>> = {
  '/': 'Home',
  '/apps': 'Apps',
  '/search': 'Search',
  '/grocery': 'Grocery',
  '/chat': 'Chat',
  '/notes': 'Notes',
  '/journal': 'Journal',
  '/watch': 'Watch',
  '/jobs': 'Jobs',
  '/exercise': 'Exercise',
  '/symptoms': 'Symptoms',
  '/medicine': 'Medicine',
  '/sleep': 'Sleep',
  '/water': 'Water',
  '/meals': 'Meals',
  '/time': 'Time',
  '/health': 'Health',
  '/wallet': 'Wallet',
  '/issues': 'Issues',
  '/admin': 'Administration',
  '/profile': 'Profile & settings',
  '/theme-demo': 'Theme Demo',
};
