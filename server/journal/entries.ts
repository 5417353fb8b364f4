/*
 * Stores a user's journal entries and keeps their recordings in step with them. Both adding and
 * editing end in save, which attaches the recordings that the items mention; editing and removing
 * also let go of recordings that are no longer needed. Reading goes through list, which orders the
 * entries, and through ofDay, which picks those of one day in a given zone.
 */
import { randomUUID } from 'node:crypto';
import {
  type JournalEntry,
  type JournalEntryItem,
  type JournalSearchFilters,
  voiceItems,
} from '#/apps/journal/records.ts';
import { isCalendarDay } from '#/ui/dates/dates.ts';
import { boundsOfDay } from '../days.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import { Recordings } from './recordings.ts';

/**
 * Entries of all the user's journals share one collection, so journal_id is what tells them apart.
 */
type StoredEntry = JournalEntry & { journal_id: string };

/** A user's entries. */
export class Entries {
  private readonly entries: Records<StoredEntry>;
  private readonly recordings: Recordings;

  constructor(services: Services, owner: string) {
    this.entries = services.store.records('journal-entries', owner);
    this.recordings = new Recordings(services, owner);
  }

  get(id: string): StoredEntry {
    return found(this.entries.get(id), 'Entry');
  }

  /** Newest first; of two with the same time, the one written later. */
  list(journal: string, { since = '', until = '9999' }: JournalSearchFilters = {}): JournalEntry[] {
    // Times are compared as text, which needs one common format; the defaults '' and '9999' leave
    // both ends open. The sort is stable, so reversing first is what puts the later of two equal
    // times in front.
    return this.entries
      .list()
      .filter((entry) => entry.journal_id === journal)
      .filter(({ occurred_at }) => since <= occurred_at && occurred_at <= until)
      .reverse()
      .sort(
        ({ occurred_at: one }, { occurred_at: other }) => Number(one < other) - Number(one > other),
      );
  }

  /** Entries of the same date in earlier years. */
  onThisDay(journal: string, date: string, zone: string): JournalEntry[] {
    const entries = this.list(journal);
    const year = Number(date.slice(0, 4));
    // One year further back than the oldest time says, because the zone can move an entry into the
    // year before: 2021-01-01T02:00Z is still 31 December 2020 in New York.
    const firstYear = Number(entries.at(-1)?.occurred_at.slice(0, 4) ?? year) - 1;
    // For 2024-05-03 and an oldest entry of 2021, this tries 2023, 2022, 2021 and 2020. The filter
    // drops days that don't exist, such as 29 February 2023.
    return Array.from({ length: year - firstYear }, (_, ago) => `${year - ago - 1}${date.slice(4)}`)
      .filter(isCalendarDay)
      .flatMap((day) => ofDay(entries, day, zone));
  }

  add(
    journal_id: string,
    occurred_at: string,
    items: JournalEntryItem[],
    preset_name: string | null = null,
  ): JournalEntry {
    const id = randomUUID();
    return this.save({ id, journal_id, occurred_at, revision: 1, items, note: null, preset_name });
  }

  edit(id: string, revision: number, items: JournalEntryItem[]): JournalEntry {
    const entry = this.get(id);
    // Two edits that both start from revision 3 can't overwrite each other: the first saves
    // revision 4, and the second is refused.
    if (entry.revision !== revision) throw new Refusal(409, 'This entry was changed meanwhile.');
    this.recordings.removeOf(id, assetsOf(items));
    return this.save({ ...entry, items, revision: revision + 1 });
  }

  remove(id: string): void {
    // get refuses an unknown id before any recording is touched.
    this.entries.remove(this.get(id).id);
    this.recordings.removeOf(id);
  }

  private save(entry: StoredEntry): JournalEntry {
    // Runs before the entry is stored, so a recording that can't be attached stops the save. After
    // an edit it also meets recordings that this entry already has.
    for (const asset of assetsOf(entry.items)) {
      this.recordings.attach(entry.journal_id, asset, entry.id);
    }
    return this.entries.save(entry.id, entry);
  }
}

export function ofDay(entries: readonly JournalEntry[], day: string, zone: string): JournalEntry[] {
  // The end is excluded, so an entry at exactly midnight belongs to the day that begins then, and
  // not to both.
  const { start, end } = boundsOfDay(day, zone);
  return entries.filter(({ occurred_at }) => start <= occurred_at && occurred_at < end);
}

const assetsOf = (items: JournalEntryItem[]) => voiceItems({ items }).map((voice) => voice.assetId);
