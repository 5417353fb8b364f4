/*
 * Defines the shapes of the time data, from categories and entries to reports, rules and devices,
 * with two helpers for displaying them. The `Body` types hold what a user can edit, and the full
 * records extend them with an id and a revision. One helper swaps a held record for its newest
 * copy, and the other derives a readable name from an app id.
 */
import { capitalised } from '#/ui/kit/texts.ts';

/** An area, or an activity within an area. */
export interface TimeCategory {
  id: string;
  name: string;
  path: string;
  parent_id: string | null;
  color: number;
  icon: string | null;
  archived: boolean;
  revision: number;
}

export interface EntryBody {
  category_id: string;
  started_at: string;
  /** Null while it is running as a timer. */
  ended_at: string | null;
  note: string;
}
export interface TimeEntry extends EntryBody {
  id: string;
  source: string;
  revision: number;
}

export type TimeEntryConflict = Pick<TimeEntry, 'id' | 'category_id' | 'started_at' | 'ended_at'>;

export interface RecordedApp {
  app_id: string;
  app_name: string | null;
  /** The version of its icon, or null if it has none. */
  app_icon: string | null;
}
export interface AppUsage extends RecordedApp {
  seconds: number;
  category_id: string | null;
  unsorted_seconds: number;
  titles: { title: string; seconds: number }[];
}
/**
 * One app can fill several items that differ by title, so `app_id` alone does not identify an
 * item.
 */
export interface UnsortedItem {
  app_id: string;
  app_name: string | null;
  title: string | null;
  seconds: number;
}

export interface TimeReport {
  days: { date: string; total_seconds: number }[];
  total_seconds: number;
  categories: { category_id: string; seconds: number }[];
  /** Sorted by time, longest first. */
  apps: AppUsage[];
  unsorted_seconds: number;
  unsorted_top: UnsortedItem[];
}

export interface TimeSegment {
  source: string;
  app_id: string | null;
  app_name: string | null;
  app_icon: string | null;
  started_at: string;
  ended_at: string;
  category_id: string | null;
}
export interface DesktopSpan {
  app_id: string;
  title: string | null;
  ignored: boolean;
  started_at: string;
  ended_at: string;
}
export interface TimeTimeline {
  entries: TimeEntry[];
  segments: TimeSegment[];
  desktop: DesktopSpan[];
}

/**
 * The rule editor stores a blank app or title as null. `category_id` is null for an `ignore` rule.
 */
export interface RuleBody {
  app_id: string | null;
  title_contains: string | null;
  action: 'category' | 'ignore';
  category_id: string | null;
}
export interface TimeRule extends RuleBody {
  id: string;
  position: number;
  revision: number;
}

export interface RecorderDevice {
  id: string;
  name: string;
  kind: 'computer' | 'phone';
  created_at: string;
  last_seen_at: string | null;
  revoked_at: string | null;
}

/** The latest fetched version of a record, so that an open form follows changes from other devices. */
export function newestOf<Given extends object>(
  all: readonly (Given & { id: string })[] | undefined,
  given: Given,
): Given {
  // Falls back to `given` if the list is not loaded, the record is no longer in it, or `given` has
  // no id because it is not a stored record.
  return all?.find(({ id }) => 'id' in given && id === given.id) ?? given;
}

/**
 * A name equal to the id says nothing new and is treated as missing. The name is then built from
 * the id's last part: `org.gnome.Text-Editor.desktop` gives `Text-Editor`, then “Text Editor”.
 */
export function appDisplayName({ app_id, app_name }: Omit<RecordedApp, 'app_icon'>): string {
  if (app_name && app_name !== app_id) return app_name;
  // The suffix must go before the split, or “desktop” would be the last part. Empty parts are
  // dropped, so a trailing dot does no harm.
  const last =
    app_id
      .replace(/\.desktop$/i, '')
      .split('.')
      .filter(Boolean)
      .at(-1) ?? '';
  const name = last.replace(/[-_]+/g, ' ').trim();
  // An id whose last part is just dashes or underscores leaves no name, so the id itself is shown.
  return name ? capitalised(name) : app_id;
}
