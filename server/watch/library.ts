/*
 * Keeps one user's watch entries and applies the rules for changing them. Reads of a single entry
 * go through entry(), which works out the next episode for today. Changes to an existing entry end
 * in save(), which drops that derived field, raises the revision, settles the episode count and
 * reads the entry back. Callers that pass a revision have it compared with the stored one first,
 * so a change based on an old copy is refused with 409 and nothing is written.
 */
import { randomUUID } from 'node:crypto';
import {
  type CalendarItem,
  compareReleases,
  type EpisodeChange,
  hasEpisodeList,
  type MetadataSource,
  mergeEpisodeChanges,
  nextEpisode,
  type TitleRelease,
  utcToday,
  type Viewing,
  type WatchEntry,
  type WatchEntryEdits,
  type WatchFilters,
  type WatchKind,
  type WatchTitle,
} from '#/apps/watch/records.ts';
import { daysBetween } from '#/ui/dates/calendar.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import type { Days } from './bodies.ts';
import { describeWork, sourceOf, workAt } from './catalogue.ts';
import { works } from './works.ts';

/** The next episode depends on the current day, so it is never stored. */
type Stored = Omit<WatchEntry, 'next_episode'>;

/** A user's titles. */
export class Library {
  private readonly entries: Records<Stored>;
  private readonly now: Date;
  /**
   * Fixed when the library is made, so one request sees a single day even if midnight passes
   * meanwhile.
   */
  private readonly today: string;

  constructor({ store, now }: Services, owner: string) {
    this.entries = store.records('watch-entries', owner);
    this.now = now();
    this.today = utcToday(this.now);
  }

  /** Newest first; the watchlist is sorted by priority. */
  matching({ query = '', kind, status, label }: WatchFilters): Stored[] {
    const text = query.trim().toLowerCase();
    const entries = this.entries
      .list()
      .reverse()
      .filter(
        (entry) =>
          entry.title.name.toLowerCase().includes(text) &&
          (!kind || entry.title.kind === kind) &&
          (!status || entry.status === status) &&
          (!label || entry.labels.some((one) => one.toLowerCase() === label.trim().toLowerCase())),
      );
    // The sort is stable, so entries of equal priority stay newest first.
    return status === 'watchlist' ? entries.sort((a, b) => b.priority - a.priority) : entries;
  }

  entry(id: string): WatchEntry {
    const entry = found(this.entries.get(id), 'Title');
    return { ...entry, next_episode: nextEpisode(entry, this.today) };
  }

  add(title: WatchTitle, given: Partial<Stored> = {}): WatchEntry {
    // The given fields come last and win over the defaults. Without a given count, the number of
    // given marks is used; a given count of 9 with no marks stays 9.
    const entry: Stored = {
      id: randomUUID(),
      revision: 1,
      status: 'watchlist',
      priority: 0,
      labels: [],
      rating: null,
      review: '',
      episodes_watched: given.episodes?.length ?? 0,
      episodes: [],
      history: [],
      title,
      ...given,
    };
    // Stored directly, because save() would raise the revision and a new entry has to start at 1.
    return this.entry(this.entries.save(entry.id, entry).id);
  }

  addByHand(typed: Pick<WatchTitle, 'name' | 'kind' | 'releases'>, given?: Partial<Stored>) {
    // The year comes from the first release only. With no release or no date, Number gives NaN,
    // which the fallback turns into null.
    const title: WatchTitle = {
      ...typed,
      year: Number(typed.releases[0]?.date?.slice(0, 4)) || null,
      cover_url: null,
      synopsis: '',
      genres: [],
      episode_count: null,
      runtime_minutes: null,
      source: null,
      source_url: null,
      fetched_at: null,
    };
    return this.add(title, given);
  }

  /**
   * Importing a known work again returns the existing entry untouched, whichever provider is
   * named. The requested kind replaces the catalogue's own.
   */
  importTitle(source: MetadataSource, kind: WatchKind): WatchEntry {
    const known = this.idOfWork(source.external_id);
    if (known) return this.entry(known);
    return this.add({ ...describeWork(workAt(source), source, this.now), kind });
  }

  edit(id: string, revision: number, edits: WatchEntryEdits): WatchEntry {
    const entry = this.unchangedSince(id, revision);
    // Labels are made unique by exact spelling, so "Lisbon" and "lisbon" both stay, though the
    // label filter matches either.
    return this.save({ ...entry, ...edits, labels: [...new Set(edits.labels)] });
  }

  remove(id: string, revision: number): void {
    this.entries.remove(this.unchangedSince(id, revision).id);
  }

  /**
   * Needs no revision, because the changes are merged into the entry as it stands now and leave
   * its other marks in place.
   */
  changeEpisodes(id: string, changes: readonly EpisodeChange[]): WatchEntry {
    return this.save(this.withChanges(this.entry(id), changes));
  }

  refresh(id: string, revision: number): WatchEntry {
    const entry = this.unchangedSince(id, revision);
    const { source, kind, releases } = entry.title;
    if (!source) throw new Refusal(422, 'A title added by hand has no source to refresh from.');
    // The catalogue's dates are relative to today: without this, watched episodes would be in the future.
    const opening = releases.find((release) => release.kind !== 'episode')?.date;
    // If a title premiered 397 days before it was added and 20 days have passed, this gives -417,
    // which leads back to the same date. Without a known opening, the work's own value stays.
    const work = { ...workAt(source), ...(opening && { opens: daysBetween(this.today, opening) }) };
    return this.save({ ...entry, title: { ...describeWork(work, source, this.now), kind } });
  }

  addViewing(id: string, revision: number, viewing: Viewing): WatchEntry {
    const entry = this.unchangedSince(id, revision);
    const { season, episode, watched_on } = viewing;
    if (watched_on > this.today) throw new Refusal(422, 'A viewing cannot be after today.');
    // A viewing already in the history is not added twice, and the revision stays as it was.
    if (entry.history.some((known) => known.id === viewing.id)) return entry;
    const viewed = { ...entry, history: [...entry.history, viewing] };
    // Compared with null because season 0, the specials, is a real season. A viewing of the whole
    // title goes into the history and marks no episode.
    if (season === null || episode === null) return this.save(viewed);
    return this.save(this.withChanges(viewed, [{ season, episode, watched: true, watched_on }]));
  }

  calendar(days: Days): CalendarItem[] {
    return this.entries
      .list()
      .flatMap(({ id, title }) => itemsWithin(days, id, title, title.releases))
      .sort(soonestFirst);
  }

  /** The catalogue's films and premieres, up to 20 of each per page. */
  discover(days: Days, page: number): CalendarItem[] {
    const items = works.flatMap((work) => {
      const title = describeWork(work, sourceOf(work, 'tmdb'), this.now);
      const openings = title.releases.filter(({ kind }) => kind !== 'episode');
      return itemsWithin(days, this.idOfWork(work.id) ?? null, title, openings);
    });
    // Films and premieres are paged separately, so page 2 takes places 21 to 40 of each and can
    // hold 40 items. Pages are cut in catalogue order, then sorted by date.
    return ['movie', 'premiere']
      .flatMap((kind) =>
        items.filter(({ release }) => release.kind === kind).slice((page - 1) * 20, page * 20),
      )
      .sort(soonestFirst);
  }

  /** All providers use the same id for a work of the catalogue. */
  idOfWork(workId: string): string | undefined {
    return this.entries.list().find(({ title }) => title.source?.external_id === workId)?.id;
  }

  private withChanges(entry: WatchEntry, changes: readonly EpisodeChange[]): WatchEntry {
    if (changes.some(({ watched_on }) => watched_on && watched_on > this.today)) {
      throw new Refusal(422, 'An episode cannot be watched after today.');
    }
    const merged = mergeEpisodeChanges(entry, changes, this.today);
    // Without an episode list the marks can't stand for the total, so the count typed by hand is
    // put back: 7 stays 7 after one mark.
    if (hasEpisodeList(entry.title)) return merged;
    return { ...merged, episodes_watched: entry.episodes_watched };
  }

  private unchangedSince(id: string, revision: number): WatchEntry {
    const entry = this.entry(id);
    if (entry.revision !== revision) throw new Refusal(409, 'This title was changed elsewhere.');
    return entry;
  }

  private save({ next_episode: _, ...entry }: WatchEntry): WatchEntry {
    // A count that was entered before the episodes were known is kept until the first one is marked.
    const countsMarks = hasEpisodeList(entry.title) && entry.episodes.length > 0;
    this.entries.save(entry.id, {
      ...entry,
      revision: entry.revision + 1,
      episodes_watched: countsMarks ? entry.episodes.length : entry.episodes_watched,
    });
    return this.entry(entry.id);
  }
}

const soonestFirst = (a: CalendarItem, b: CalendarItem) => compareReleases(a.release, b.release);

function itemsWithin(
  { start, end }: Days,
  entry_id: string | null,
  title: WatchTitle,
  releases: TitleRelease[],
): CalendarItem[] {
  // Otherwise each episode of a long series would contain the whole series.
  const facts = { ...title, releases: [] };
  // Both ends of the range count, and a release without a date is left out.
  return releases.flatMap(({ date, ...release }) =>
    date && date >= start && date <= end
      ? { entry_id, title: facts, release: { ...release, date } }
      : [],
  );
}
