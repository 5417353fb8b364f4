import type { ReactNode } from 'react';

/**
 * What an app adds to search and jump. It is fetched with the search box, never with the first
 * screen, and asked by itself: a slow or failing app keeps no other one back.
 */
export interface AppSearch {
  /**
   * Finds the app's records. The text has settled and has two characters or more; the empty text
   * asks the server nothing and gives no items.
   */
  useResults?: (query: string) => SearchSource;
  /** Its quick actions. The box is gone while one of them still works. */
  useActions?: () => readonly PaletteItem[];
  /** Where a question to the assistant leads, with the navigation state that carries it. */
  ask?: (question: string) => { to: string; handoff: unknown };
}

/** What one app found for a settled query. */
export interface SearchSource {
  id: string;
  label: string;
  /** The best first; the list shows a few. Never those of an earlier query, as `keepPreviousData` gives. */
  items: readonly PaletteItem[];
  /** A request for this query is under way, and no answer to it is held yet. */
  loading: boolean;
  failed: boolean;
}

/** One offer in the list of search and jump. */
export interface PaletteItem {
  /** Unique across the list, and the same each time: the last opened items are known by it. */
  id: string;
  /** Kept on the device with the last opened items. For a new app's records: `record`. */
  kind:
    | 'jump'
    | 'action'
    | 'page'
    | 'chat'
    | 'recipe'
    | 'journal'
    | 'watch'
    | 'job'
    | 'record'
    | 'ask';
  label: string;
  /** A short second text after the label. */
  hint?: string | undefined;
  /** The in-app path that it opens, unless it runs something. */
  to?: string | undefined;
  run?: () => void;
  /** Navigation state handed over to `to`. */
  handoff?: unknown;
  /** 16 px. Without one it is that of its kind, or of the app that it leads to. */
  icon?: ReactNode;
}
