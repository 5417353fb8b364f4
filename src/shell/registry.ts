import { Settings } from 'lucide-react';
import { createContext, useContext } from 'react';
import { type App, type AppEntry, isUnderPath, type ShellPieces } from '#/ui/app/app.ts';
import type { KnownApps } from '#/ui/app/knownApps.ts';
import { inFixedOrder } from './fixedOrder.ts';

export interface Registry extends KnownApps {
  apps: readonly App[];
  /** The app that a path belongs to; Home, Chat and the shell's own pages belong to none. */
  appForPath: (path: string) => AppEntry | undefined;
  /** Whether the view on this path takes the whole screen on a phone. */
  isAppFocused: (path: string, query?: string) => boolean;
  /** The titles of paths whose screens state none; the longest one above a path counts. */
  titles: Readonly<Record<string, string>>;
  /** What the apps add to the shell around their screens. */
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

/** Puts the entries of all apps into their fixed order, whatever order the apps come in. */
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
  roles: ['admin'],
};

/** The titles of the shell's own pages whose screens state none. */
const shellTitles = {
  '/': 'Home',
  '/apps': 'Apps',
  '/search': 'Search',
  '/profile': 'Profile & settings',
  '/theme-demo': 'Theme Demo',
};

export const RegistryContext = createContext(createRegistry([]));

/** The apps that this shell holds: the root is given them, as it is given its platform. */
export function useRegistry(): Registry {
  return useContext(RegistryContext);
}
