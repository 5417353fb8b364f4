import type { ReactNode } from 'react';

/**
 * An app's part of search and jump. It is fetched with the search box, never with the first screen, and
 * queried on its own: a slow or failing app doesn't delay the others.
 */
export interface AppSearch {
  /**
   * Finds the app's records. The query is debounced and has at least two characters; for an empty one,
   * send no request and return no items.
   */
  useResults?: (query: string) => SearchSource;
  /** Its quick actions. The search box may have closed before one of them finishes. */
  useActions?: () => readonly PaletteItem[];
  /** The target of a question to the assistant, with the navigation state that carries it. */
  ask?: (question: string) => { to: string; handoff: unknown };
}

/** What one app found for a settled query. */
export interface SearchSource {
  id: string;
  label: string;
  /**
   * Best match first; the list shows a few. Never those of an earlier query, as with
   * `keepPreviousData`.
   */
  items: readonly PaletteItem[];
  /** A request for this query is in progress, and there is no answer to it yet. */
  loading: boolean;
  failed: boolean;
}

/** One entry in the list of search and jump. */
export interface PaletteItem {
  /** Unique across the list and stable: the last opened items are remembered by it. */
  id: string;
  /** Stored on the device with the last opened items. For a new app's records: `record`. */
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
  /** The in-app path that it opens, unless it has `run`. */
  to?: string | undefined;
  run?: () => void;
  /** Navigation state passed to `to`. */
  handoff?: unknown;
  /** 16 px. By default the icon of its kind, or of the app that it leads to. */
  icon?: ReactNode;
}
