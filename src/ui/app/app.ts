import type { LucideIcon } from 'lucide-react';
import type { ComponentType, ReactNode } from 'react';
import type { RouteObject } from 'react-router';
import type { PhoneSheetKind } from '#/ui/frame/phoneSheet.ts';
import type { ReplyPieces } from './reply.ts';
import type { AppSearch } from './search.ts';

/**
 * What an app offers the shell: its `index.ts` exports one of these, and the shell puts them
 * together in its fixed order. Everything heavy behind it is loaded on demand.
 */
export interface App {
  /** The entries of the apps registry that this app owns. */
  entries: AppEntry[];
  /** Its screens, with paths relative to "/". */
  routes: RouteObject[];
  widgets?: WidgetDefinition[];
  /** What it adds to search and jump, fetched with the search box. */
  search?: () => Promise<AppSearch>;
  /** What it draws in the assistant's replies. */
  reply?: ReplyPieces;
  /** What it adds to the shell around its screens. A place that no app fills takes no room. */
  shell?: ShellPieces;
}

export interface AppEntry {
  id: string;
  label: string;
  /** The app's root: every path under it belongs to the app. */
  path: string;
  icon: LucideIcon;
  /** Its main places: in the sidebar, in a phone's section strip, and in search and jump. */
  sections?: AppSection[];
  /** Further places offered only by search and jump. */
  jumps?: AppJump[];
  /** Makes the trail of a screen its title in the header, and gives a phone a way back along it. */
  headerTrail?: {
    /** To the step above, or to the trail's first one and only where no section strip is shown. */
    phoneBack: 'parent' | 'root';
    /** Where the way back says its name in place of the title. */
    phoneParentLabel?: (path: string) => boolean;
  };
  /** Whether the view takes the whole screen on a phone. */
  isFocused?: (path: string, query: string) => boolean;
  /** Whether the view is exactly as high as the window, without margins, and scrolls by itself. */
  fillsWindow?: (path: string) => boolean;
  /** Where a phone's pull must not read everything again, because something is being written. */
  refusesPull?: (path: string) => boolean;
  hideSectionStrip?: (path: string) => boolean;
  /** Numbers beside the sections in the sidebar, by section id. */
  useSectionCounts?: () => Record<string, number | undefined>;
  /** Whether the sidebar marks the app with a warning. */
  useAttention?: () => boolean;
  /** The roles allowed to see the app; without it everybody is. */
  roles?: string[];
}

export interface AppSection {
  id: string;
  label: string;
  path: string;
  /** Active only on its own path, not on those below it. */
  exact?: boolean;
  /** Further paths under which the section is active. */
  also?: string[];
  /** Where its link leads, when that depends on where the user stands. */
  href?: (location: Place) => string;
}

export interface AppJump {
  id: string;
  label: string;
  path: string;
}

/** Where the user stands, as far as a link needs to know. */
export interface Place {
  pathname: string;
  search: string;
}

export interface ShellPieces {
  /** A place of its own beside Home: in the sidebar, and in a phone's bottom bar. */
  mainPlace?: {
    path: string;
    sidebar: { label: string; icon: LucideIcon };
    bottomBar: { label: string; icon: LucideIcon };
    fillsWindow?: AppEntry['fillsWindow'];
  };
  /** Draws nothing; runs for as long as a user is signed in. See `lazyService`. */
  services?: ComponentType[];
  /** Floats over every page and outlives each of them; it places itself. */
  notices?: ComponentType[];
  /** Rows of the settings about this phone. */
  phoneSettings?: ComponentType[];
  profileSection?: ProfileSectionPiece;
  /** The lower part of the sidebar: on the paths under `under`, or wherever no other app's is. */
  sidebar?: { under?: string; Content: ComponentType };
  phoneSheet?: PhoneSheetPiece;
  header?: HeaderPiece[];
  /** Icons that a trail's step may name besides those of records: "health:sleep". */
  crumbIcons?: Readonly<Record<string, ReactNode>>;
}

/** A section of the profile and settings page; it draws itself in the frame that the page gives it. */
export interface ProfileSectionPiece {
  section: 'health' | 'shopping';
  Content: ComponentType<{ Frame: ComponentType<SettingsFrameProps> }>;
}

export interface SettingsFrameProps {
  section: ProfileSectionPiece['section'];
  /** Stands beside the section's heading: its button, or whether it has saved. */
  side?: ReactNode;
  children: ReactNode;
}

/** A sheet over the whole phone, opened from the header on the paths under `under`. */
export interface PhoneSheetPiece {
  kind: PhoneSheetKind;
  under: string;
  /** What the header's button says. */
  buttonLabel: string;
  /** Names the sheet for assistive technology. */
  title: string;
  /** The levels to open on for a path, from the widest down; null while they can't be known yet. */
  useFirstLevels: (path: string) => SheetLevel[] | null;
  useLevelTitle: (level: SheetLevel | undefined) => string;
  Panel: ComponentType<{ level: SheetLevel; onPush: (level: SheetLevel) => void }>;
}

/** One step down into a sheet: its top, or the record with this id. Plain data, kept in the history. */
export interface SheetLevel {
  id?: string;
}

/** What an app puts into the header on the paths for which `isFor` holds. */
export interface HeaderPiece {
  isFor: (path: string) => boolean;
  /** Stands in place of title and trail. */
  Middle?: ComponentType;
  /** Stands before the shell's own buttons on the right. */
  Actions?: ComponentType;
  /** Where a phone's back button leads. */
  phoneBack?: (path: string) => { path: string; label: string };
}

export interface WidgetDefinition {
  /** "<app id>/<widget word>", as stored in the dashboards document. */
  id: string;
  /** The id of its app's entry. */
  app: string;
  name: string;
  /** How many of the grid's twelve columns it takes at first. */
  w: 4 | 6 | 8 | 12;
  /** The rows that its content is made for. A user who wants it higher gives it `extraRows`. */
  h: number;
  /** In pixels, where it is mostly much higher than these rows: its space until its first data. */
  usualHeight?: number;
  /** What more rows are for: more entries or a taller chart; false when it can't be made higher. */
  height: false | 'list' | 'chart';
  /** The names of its quick actions, which the user can hide. `Content` draws them. */
  actions: string[];
  perOption?: WidgetOptions;
  Content: ComponentType<{ app: AppEntry }>;
}

/** Makes a widget one that is placed once for each chosen thing, such as a chat project. */
export interface WidgetOptions {
  /** Stands under the widget's preview in the gallery. */
  prompt: string;
  /** Heads the list of things to choose from. */
  question: string;
  /** What a placed widget is called for each thing; empty until that is known. */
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

/** For a section's `href`: the address's query, a filter say, goes along while the user stays in the app. */
export function keepQueryWithin(appPath: string, path: string): (location: Place) => string {
  return ({ pathname, search }) => (isUnderPath(pathname, appPath) ? path + search : path);
}

export function isAppVisible(app: AppEntry, role: string | undefined): boolean {
  return !app.roles || (role !== undefined && app.roles.includes(role));
}
