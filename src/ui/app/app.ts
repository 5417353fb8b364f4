import type { LucideIcon } from 'lucide-react';
import type { ComponentType } from 'react';
import type { RouteObject } from 'react-router';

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
}

export interface AppEntry {
  id: string;
  label: string;
  path: string;
  icon: LucideIcon;
  sections?: AppSection[];
  /** Further places offered only by search and jump. */
  jumps?: AppJump[];
  headerTrail?: {
    phoneBack: 'parent' | 'root';
    phoneParentLabel?: (path: string) => boolean;
  };
  /** Whether the view takes the whole screen on a phone. */
  isFocused?: (path: string, query: string) => boolean;
  hideSectionStrip?: (path: string) => boolean;
  useSectionCounts?: () => Record<string, number | undefined>;
  useAttention?: () => boolean;
  /** The roles allowed to see the app; without it everybody is. */
  roles?: string[];
}

export interface AppSection {
  id: string;
  label: string;
  path: string;
  exact?: boolean;
  also?: string[];
  href?: (location: { pathname: string; search: string }) => string;
}

export interface AppJump {
  id: string;
  label: string;
  path: string;
}

export interface WidgetDefinition {
  /** "<app id>/<widget word>", as stored in the dashboards document. */
  id: string;
  app: string;
  name: string;
  w: 4 | 6 | 8 | 12;
  h: number;
  height: false | 'list' | 'chart';
  actions: string[];
  perOption?: { prompt: string; question: string };
  Content: ComponentType<{ app: AppEntry }>;
}
