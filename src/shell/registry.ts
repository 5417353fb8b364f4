import { Settings } from 'lucide-react';
import { createContext, useContext } from 'react';
import { type App, type AppEntry, isUnderPath, type ShellPieces } from '#/ui/app/app.ts';
import type { KnownApps } from '#/ui/app/knownApps.ts';
import { inFixedOrder } from './fixedOrder.ts';

export interface Registry extends KnownApps {
  apps: readonly App[];
  /** The app that a path belongs to; Home, Chat and the shell's own pages belong to none. */
  appForPath: (path: string) => AppEntry | undefined;
  /** Whether the page at this path is full-screen on a phone. */
  isAppFocused: (path: string, query?: string) => boolean;
  /** Default titles by path, for screens that set none; the longest matching prefix wins. */
  titles: Readonly<Record<string, string>>;
  /** The components that the apps add to the shell. */
  services: NonNullable<ShellPieces['services']>;
  notices: NonNullable<ShellPieces['notices']>;
  phoneSettings: NonNullable<ShellPieces['phoneSettings']>;
  profileSections: NonNullable<ShellPieces['profileSection']>[];
  mainPlaces: NonNullable<ShellPieces['mainPlace']>[];
  sidebarSlots: NonNullable<ShellPieces['sidebar']>[];
  phoneSheets: NonNullable<ShellPieces['phoneSheet']>[];
  headerPieces: NonNullable<ShellPieces['header']>;
  crumbIcons: NonNullable<ShellPieces['crumbIcons']>;
}

/** Collects the entries of all apps in their fixed order, regardless of the order of `apps`. */
export function createRegistry(apps: readonly App[]): Registry {
  const entries = apps.flatMap((app) => app.entries);
  const appRegistry = inFixedOrder(entries, registryOrder, ({ id }) => id);
  const pieces = apps.flatMap((app) => app.shell ?? []);
  const mainPlaces = pieces.flatMap((piece) => piece.mainPlace ?? []);
  const titled = [
    ...mainPlaces.map(({ path, bottomBar }) => ({ path, label: bottomBar.label })),
    ...appRegistry,
    adminApp,
  ];
  const appForPath = (path: string) => appRegistry.find((app) => isUnderPath(path, app.path));
  return {
    apps,
    appRegistry,
    appForPath,
    isAppFocused: (path, query = '') => appForPath(path)?.isFocused?.(path, query) ?? false,
    titles: {
      ...shellTitles,
      ...Object.fromEntries(titled.map(({ path, label }) => [path, label])),
    },
    services: pieces.flatMap((piece) => piece.services ?? []),
    notices: pieces.flatMap((piece) => piece.notices ?? []),
    reply: Object.assign({}, ...apps.map((app) => app.reply)),
    phoneSettings: pieces.flatMap((piece) => piece.phoneSettings ?? []),
    profileSections: pieces.flatMap((piece) => piece.profileSection ?? []),
    mainPlaces,
    sidebarSlots: pieces.flatMap((piece) => piece.sidebar ?? []),
    phoneSheets: pieces.flatMap((piece) => piece.phoneSheet ?? []),
    headerPieces: pieces.flatMap((piece) => piece.header ?? []),
    crumbIcons: Object.assign({}, ...pieces.map((piece) => piece.crumbIcons)),
  };
}

/** The order of the apps wherever they are listed. */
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

/** Listed after the apps, for users with the right role. */
export const adminApp: AppEntry = {
  id: 'admin',
  label: 'Administration',
  path: '/admin',
  icon: Settings,
  roles: ['admin'],
};

/** The titles of the shell's own pages, for screens that set none. */
const shellTitles = {
  '/': 'Home',
  '/apps': 'Apps',
  '/search': 'Search',
  '/profile': 'Profile & settings',
  '/theme-demo': 'Theme Demo',
};

export const RegistryContext = createContext(createRegistry([]));

/** The apps of this shell, as passed to the root component. */
export function useRegistry(): Registry {
  return useContext(RegistryContext);
}
