/*
 * Defines the groups and fields of a shopping preference, and words the line that tells where one
 * came from.
 */
import { dotted } from '#/ui/kit/texts.ts';
import { shortDate } from '../records.ts';

/**
 * The order here is the order on the screen. The type of PreferenceBody.group is derived from
 * these values, so a new entry extends it.
 */
export const preferenceGroups = [
  { value: 'size', label: 'Sizes', canAdd: true },
  { value: 'shop', label: 'Where you buy', canAdd: false },
  { value: 'brand', label: 'Brands', canAdd: true },
  { value: 'owned', label: 'Things you own', canAdd: false },
] as const;
export type PreferenceGroup = (typeof preferenceGroups)[number];

export interface PreferenceBody {
  group: PreferenceGroup['value'];
  label: string;
  value: string;
  /** The preference in the user's own words. */
  words: string | null;
  sentiment: 'liked' | 'avoided' | null;
  source: 'you' | 'bought' | 'chat';
  /**
   * If absent, the label uses the day of created_at.
   */
  source_date?: string | null | undefined;
  source_chat?: string | null | undefined;
}

export interface ShoppingPreference extends PreferenceBody {
  uuid: string;
  created_at: string;
}

/** “Runs small” · bought 3 Feb */
export function preferenceSourceLabel(preference: ShoppingPreference): string {
  const { words, source, source_date, created_at } = preference;
  // Cutting "2020-02-03T23:59:00Z" to "2020-02-03" leaves the time of day out of it.
  const date = shortDate(source_date ?? created_at.slice(0, 10));
  // Parts that are false, null or empty are dropped. "Chat" gets its capital only if no words
  // precede it.
  return dotted(
    words && `“${words}”`,
    source === 'bought' && `bought ${date}`,
    source === 'chat' && `${words ? 'chat' : 'Chat'}, ${date}`,
  );
}
