import type { LucideIcon } from 'lucide-react';
import type { ComponentType, ReactNode } from 'react';
import type { RouteObject } from 'react-router';
import type { PhoneSheetKind } from '#/ui/frame/phoneSheet.ts';
import type { ReplyPieces } from './reply.ts';
import type { AppSearch } from './search.ts';

/**
 * What an app provides to the shell: its `index.ts` exports one of these, and the shell combines them
 * in its fixed order. Everything large is loaded on demand.
 */
export interface App {
  /** The entries of the apps registry that this app owns. */
  entries: AppEntry[];
  /** Its screens, with paths relative to "/". */
  routes: RouteObject[];
  widgets?: WidgetDefinition[];
  /** Its part of search and jump, fetched with the search box. */
  search?: () => Promise<AppSearch>;
  /** Fetches the modules that name its senders, for a save that was left on this device. */
  senders?: () => Promise<unknown>;
  /** Its cards in the assistant's replies. */
  reply?: ReplyPieces;
  /** Its parts of the shell around the screens. A slot that no app fills takes no space. */
  shell?: ShellPieces;
}

export interface AppEntry {
  id: string;
  label: string;
  /** The app's root: every path under it belongs to the app. */
  path: string;
  icon: LucideIcon;
  /** Its main pages: in the sidebar, in a phone's section strip, and in search and jump. */
  sections?: AppSection[];
  /** Further pages, offered only by search and jump. */
  jumps?: AppJump[];
  /**
   * Shows a screen's breadcrumbs as its title in the header, and gives a phone a back button along
   * them.
   */
  headerTrail?: {
    /** Leads to the parent, or to the first breadcrumb and only where no section strip is shown. */
    phoneBack: 'parent' | 'root';
    /** Where the back button shows the parent's name in place of the title. */
    phoneParentLabel?: (path: string) => boolean;
  };
  /** Whether the view takes the whole screen on a phone. */
  isFocused?: (path: string, query: string) => boolean;
  /** Whether the view is exactly as high as the window, without margins, and scrolls by itself. */
  fillsWindow?: (path: string) => boolean;
  /** Where pulling down on a phone must not reload everything, because something is being written. */
  refusesPull?: (path: string) => boolean;
  hideSectionStrip?: (path: string) => boolean;
  /** Numbers beside the sections in the sidebar, by section id. */
  useSectionCounts?: () => Record<string, number | undefined>;
  /** Whether the sidebar marks the app with a warning. */
  useAttention?: () => boolean;
  /** The roles allowed to see the app; everyone if absent. */
  roles?: string[];
}

export interface AppSection {
  id: string;
  label: string;
  path: string;
  /** Active only on its own path, not on paths below it. */
  exact?: boolean;
  /** Further paths under which the section is active. */
  also?: string[];
  /** The target of its link, if it depends on the current location. */
  href?: (location: Place) => string;
}

export interface AppJump {
  id: string;
  label: string;
  path: string;
}

/** The current location, as far as a link needs to know it. */
export interface Place {
  pathname: string;
  search: string;
}

export interface ShellPieces {
  /** A main page beside Home: in the sidebar, and in a phone's bottom bar. */
  mainPlace?: {
    path: string;
    sidebar: { label: string; icon: LucideIcon };
    bottomBar: { label: string; icon: LucideIcon };
    fillsWindow?: AppEntry['fillsWindow'];
  };
  /** Components that render nothing and run while a user is signed in. See `lazyService`. */
  services?: ComponentType[];
  /** Shown above every page and kept across navigation; each positions itself. */
  notices?: ComponentType[];
  /** Rows in the settings of this phone. */
  phoneSettings?: ComponentType[];
  profileSection?: ProfileSectionPiece;
  /** The lower part of the sidebar: on the paths under `under`, or wherever no other app provides one. */
  sidebar?: { under?: string; Content: ComponentType };
  phoneSheet?: PhoneSheetPiece;
  header?: HeaderPiece[];
  /** Icons for breadcrumbs, besides those of records: "health:sleep". */
  crumbIcons?: Readonly<Record<string, ReactNode>>;
}

/** A section of the profile and settings page; it renders itself in the frame passed by the page. */
export interface ProfileSectionPiece {
  section: 'health' | 'shopping';
  Content: ComponentType<{ Frame: ComponentType<SettingsFrameProps> }>;
}

export interface SettingsFrameProps {
  section: ProfileSectionPiece['section'];
  /** Shown beside the section's heading: its button, or whether it has saved. */
  side?: ReactNode;
  children: ReactNode;
}

/** A full-screen sheet on a phone, opened from the header on the paths under `under`. */
export interface PhoneSheetPiece {
  kind: PhoneSheetKind;
  under: string;
  /** The label of the header's button. */
  buttonLabel: string;
  /** The sheet's name for assistive technology. */
  title: string;
  /** The levels to open at for a path, from the top down; null while they are still unknown. */
  useFirstLevels: (path: string) => SheetLevel[] | null;
  useLevelTitle: (level: SheetLevel | undefined) => string;
  Panel: ComponentType<{ level: SheetLevel; onPush: (level: SheetLevel) => void }>;
}

/** One level of a sheet: its top, or the record with this id. Plain data, kept in the history. */
export interface SheetLevel {
  id?: string;
}

/** An app's part of the header, on the paths for which `isFor` returns true. */
export interface HeaderPiece {
  isFor: (path: string) => boolean;
  /** Replaces title and breadcrumbs. */
  Middle?: ComponentType;
  /** Shown before the shell's own buttons on the right. */
  Actions?: ComponentType;
  /** The target of a phone's back button. */
  phoneBack?: (path: string) => { path: string; label: string };
}

export interface WidgetDefinition {
  /** "<app id>/<widget word>", as stored in the dashboards document. */
  id: string;
  /** The id of its app's entry. */
  app: string;
  name: string;
  /** How many of the grid's twelve columns it takes initially. */
  w: 4 | 6 | 8 | 12;
  /** The rows that its content is designed for. A user who makes it higher adds `extraRows`. */
  h: number;
  /** In pixels, if it is usually higher or lower than these rows: reserved until its first data arrives. */
  usualHeight?: number;
  /** What more rows show: more entries or a taller chart; false if it can't be made higher. */
  height: false | 'list' | 'chart';
  /** The names of its quick actions, which the user can hide. `Content` renders them. */
  actions: string[];
  perOption?: WidgetOptions;
  Content: ComponentType<{ app: AppEntry }>;
}

/** For a widget that is placed once for each chosen item, such as a chat project. */
export interface WidgetOptions {
  /** Shown below the widget's preview in the gallery. */
  prompt: string;
  /** The heading of the list of items to choose from. */
  question: string;
  /** The name of the widget for each item; empty until the names are known. */
  useNames: () => readonly { id: string; name: string }[];
  useChoices: () => readonly WidgetChoice[];
}

export interface WidgetChoice {
  id: string;
  label: string;
  detail?: string;
  icon?: ReactNode;
}

export function isUnderPath(path: string, prefix: string): boolean {
  return path === prefix || path.startsWith(`${prefix}/`);
}

export function isSectionActive(section: AppSection, path: string): boolean {
  const own = section.exact
    ? path.replace(/\/$/, '') === section.path
    : isUnderPath(path, section.path);
  return own || Boolean(section.also?.some((prefix) => isUnderPath(path, prefix)));
}

export function currentSection(app: AppEntry, path: string): AppSection | undefined {
  return app.sections?.find((section) => isSectionActive(section, path));
}

export function sectionHref(section: AppSection, location: Place): string {
  return section.href?.(location) ?? section.path;
}

/** For a section's `href`: keeps the query string, such as a filter, while the user stays in the app. */
export function keepQueryWithin(appPath: string, path: string): (location: Place) => string {
  return ({ pathname, search }) => (isUnderPath(pathname, appPath) ? path + search : path);
}

export function isAppVisible(app: AppEntry, role: string | undefined): boolean {
  return !app.roles || (role !== undefined && app.roles.includes(role));
}
