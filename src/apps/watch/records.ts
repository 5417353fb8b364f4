/*
 * Defines the data of the watch library and computes what its screens show: labels, dates, episode
 * lists, the next episode and the result of episode changes. Provider releases and the user's
 * marks are separate arrays, matched through the string from `episodeKey`. Two caches hold lookups
 * by array identity, so a `releases` or `episodes` array must be replaced, not changed in place,
 * once it has been read here. `mergeEpisodeChanges` returns a new entry whose marks, count and
 * next episode agree. Days are YYYY-MM-DD strings, which sort correctly as text.
 */
import { deviceDateText, formatMinutes } from '#/ui/dates/dates.ts';

export const watchKinds = ['movie', 'tv', 'anime'] as const;
export type WatchKind = (typeof watchKinds)[number];

/**
 * A status added here also needs an entry in `watchStatusLabels`, or type checking fails.
 * `watchStatusOptions` lists its values by hand and would leave the new one out without an error.
 */
export const watchStatuses = ['watchlist', 'watching', 'completed', 'paused', 'dropped'] as const;
export type WatchStatus = (typeof watchStatuses)[number];

export const metadataProviders = ['cinemeta', 'jikan', 'tmdb', 'tvmaze'] as const;
export type MetadataProvider = (typeof metadataProviders)[number];

/** A title in the library. */
export interface WatchEntry extends WatchEntryEdits {
  id: string;
  revision: number;
  episodes: EpisodeMark[];
  next_episode: TitleRelease | null;
  history: Viewing[];
  title: WatchTitle;
}

/** The fields that every edit sends together. */
export interface WatchEntryEdits {
  status: WatchStatus;
  /** From 0 to 100. On the watchlist, the highest comes first. */
  priority: number;
  labels: string[];
  /** From 0.5 to 10, in steps of 0.5. */
  rating: number | null;
  review: string;
  /** The number of marks or, without an episode list, a manual count. */
  episodes_watched: number;
}

export interface WatchTitle {
  name: string;
  kind: WatchKind;
  year: number | null;
  cover_url: string | null;
  synopsis: string;
  genres: string[];
  episode_count: number | null;
  /** For a series, the length of one episode. */
  runtime_minutes: number | null;
  releases: TitleRelease[];
  /** Null for a title that was entered manually. */
  source: MetadataSource | null;
  source_url: string | null;
  fetched_at: string | null;
}

export interface TitleRelease {
  kind: 'movie' | 'premiere' | 'episode';
  season: number | null;
  episode: number | null;
  date: string | null;
  name: string;
  precision: string;
}

export interface EpisodeNumber {
  /** Season 0 contains the specials. */
  season: number;
  episode: number;
}

export interface Episode extends EpisodeNumber {
  name: string;
  date: string | null;
}

export interface EpisodeMark extends EpisodeNumber {
  watched_on: string;
  rating: number | null;
}

/** Omitted fields stay unchanged. */
export interface EpisodeChange extends EpisodeNumber {
  /**
   * False removes the mark, along with its day and rating.
   */
  watched: boolean;
  /**
   * Undefined keeps the rating of an existing mark, while null clears it.
   */
  rating?: number | null | undefined;
  watched_on?: string | undefined;
}

/** By `episodeKey`. */
export type EpisodeChanges = Record<string, EpisodeChange>;

export interface Viewing {
  id: string;
  watched_on: string;
  season: number | null;
  episode: number | null;
  note: string;
}

export interface MetadataSource {
  provider: MetadataProvider;
  media_type: string;
  external_id: string;
}

export interface CalendarItem {
  /** Null if the title isn't in the library. */
  entry_id: string | null;
  title: WatchTitle;
  /**
   * The day is required here, so calendar items can be compared and formatted without a null
   * check.
   */
  release: TitleRelease & { date: string };
}

export interface WatchEntryList {
  items: WatchEntry[];
  total: number;
  page: number;
  page_size: number;
}

export interface WatchFilters {
  query?: string | undefined;
  kind?: WatchKind | undefined;
  status?: WatchStatus | undefined;
  label?: string | undefined;
}

export interface ProviderSearch {
  query: string;
  kind: WatchKind;
  provider: MetadataProvider;
  media_type?: string | undefined;
}

export interface WatchProviders {
  tmdb: { configured: boolean };
}

export const mostEpisodes = 100_000;
export const mostSeasons = 10_000;
export const longestReview = 20_000;
export const longestViewingNote = 2000;
export const mostChangesPerRequest = 2000;

export const watchKindLabels = { movie: 'Movie', tv: 'TV series', anime: 'Anime' };
export const watchKindPlurals = { movie: 'Movies', tv: 'TV shows', anime: 'Anime' };

export const watchStatusLabels: Record<WatchStatus, string> = {
  watchlist: 'Watchlist',
  watching: 'Watching',
  completed: 'Completed',
  paused: 'Paused',
  dropped: 'Dropped',
};

/** In the order of the filters. */
export const watchStatusOptions = (
  ['watching', 'watchlist', 'completed', 'paused', 'dropped'] as const
).map((value) => ({ value, label: watchStatusLabels[value] }));

export const watchSourceNames: Record<MetadataProvider, string> = {
  tmdb: 'TMDB',
  tvmaze: 'TVmaze',
  cinemeta: 'Cinemeta / IMDb',
  jikan: 'Jikan / MyAnimeList',
};

/**
 * Falls back to the raw value if the data holds a kind without a label.
 */
export const kindLabel = (kind: WatchKind) => watchKindLabels[kind] ?? kind;
export const statusLabel = (status: WatchStatus) => watchStatusLabels[status] ?? status;

/**
 * A manual title has no source and gets the generic name, as does a provider without an entry in
 * the table.
 */
export const providerName = ({ source }: WatchTitle) =>
  (source && watchSourceNames[source.provider]) ?? 'Metadata provider';

export const titlePath = (id: string) => `/watch/${encodeURIComponent(id)}`;

/** Providers give release dates without a timezone, so Watch uses the current day in UTC. */
export const utcToday = (now: Date | number = Date.now()) =>
  new Date(now).toISOString().slice(0, 10);

/**
 * Picks the fields by name, so the id, revision, marks and title stay out of the result.
 */
export function watchEntryEdits(entry: WatchEntry): WatchEntryEdits {
  const { status, priority, labels, rating, review, episodes_watched } = entry;
  return { status, priority, labels, rating, review, episodes_watched };
}

/** "3 Feb", "Tue 3 Feb", "3 Feb 2025" */
export function formatReleaseDate(day: string, withWeekday = false): string {
  // The year is added only if it differs from the current UTC year. Spreading false adds no
  // option.
  return deviceDateText(day, {
    day: 'numeric',
    month: 'short',
    ...(withWeekday && { weekday: 'short' }),
    ...(day.slice(0, 4) !== utcToday().slice(0, 4) && { year: 'numeric' }),
  });
}

/**
 * A length of zero gives an empty text instead of a zero duration.
 */
export const formatRunTime = (minutes: number) => (minutes > 0 ? formatMinutes(minutes) : '');

/**
 * Identifies an episode within one title: season 1, episode 4 gives "1:4". Marks, releases and
 * changes match only if all are keyed this way.
 */
export const episodeKey = ({ season, episode }: EpisodeNumber) => `${season}:${episode}`;
export const episodeCode = ({ season, episode }: EpisodeNumber) => `S${season} E${episode}`;
export const dottedCode = ({ season, episode }: EpisodeNumber) => `S${season} · E${episode}`;

export const episodeFailureText = (episodes: readonly EpisodeNumber[]) =>
  `Could not save ${episodes.map(episodeCode).join(', ')}. Try again.`;

export const watchedEpisodeChange = ({ season, episode }: EpisodeNumber): EpisodeChange => ({
  season,
  episode,
  watched: true,
});

export const unwatchedEpisodeChange = ({ season, episode }: EpisodeNumber): EpisodeChange => ({
  season,
  episode,
  watched: false,
});

/**
 * Compares with null, not by truthiness, so that season 0 and episode 0 count as numbered.
 */
export const isNumbered = (release: TitleRelease | null): release is TitleRelease & EpisodeNumber =>
  release?.season != null && release.episode != null;

export const hasEpisodeList = (title: WatchTitle) =>
  title.releases.some(({ kind }) => kind === 'episode');

interface EpisodeIndex {
  byKey: ReadonlyMap<string, Episode>;
  listed: readonly Episode[];
  /** Without the specials. */
  inAiringOrder: readonly Episode[];
}

// Each tick re-applies all pending changes, on lists with up to a thousand entries. Hence the caches.
const indexedReleases = new WeakMap<TitleRelease[], EpisodeIndex>();
/**
 * Weak keys let a lookup be freed together with the array that it describes.
 */
const indexedMarks = new WeakMap<EpisodeMark[], ReadonlyMap<string, EpisodeMark>>();

/**
 * Builds the lookup and both orders once per array. Movies, premieres and episodes without a
 * number are left out. If two releases share a number, the later one replaces the earlier.
 */
function indexOfReleases(releases: TitleRelease[]): EpisodeIndex {
  const known = indexedReleases.get(releases);
  if (known) return known;
  const byKey = new Map<string, Episode>();
  for (const release of releases) {
    if (release.kind !== 'episode' || !isNumbered(release)) continue;
    const { season, episode, name, date } = release;
    byKey.set(episodeKey(release), { season, episode, name, date });
  }
  const listed = [...byKey.values()].sort(byNumber);
  // `filter` makes a new array, so sorting it by date leaves `listed` in the order of season and
  // episode.
  const inAiringOrder = listed.filter(({ season }) => season > 0).sort(compareReleases);
  const index = { byKey, listed, inAiringOrder };
  indexedReleases.set(releases, index);
  return index;
}

/**
 * Returns the cached map itself, so a caller must copy it before changing it.
 */
export function marksByKey({ episodes }: Pick<WatchEntry, 'episodes'>) {
  const marks =
    indexedMarks.get(episodes) ?? new Map(episodes.map((mark) => [episodeKey(mark), mark]));
  indexedMarks.set(episodes, marks);
  return marks;
}

/** The marks of these episodes as they are, in the form of changes. */
export const marksOf = (entry: Progress, episodes: readonly EpisodeNumber[]): EpisodeChanges =>
  changesByKey(
    episodes.map(({ season, episode }) => {
      // An unmarked episode becomes `watched: false`, and a marked one carries its day and rating.
      // Passing the result's values to `mergeEpisodeChanges` therefore puts these episodes back as
      // they were.
      const mark = marksByKey(entry).get(episodeKey({ season, episode }));
      return { season, episode, watched: mark !== undefined, ...mark };
    }),
  );

/**
 * If two changes concern the same episode, the last one wins.
 */
export const changesByKey = (changes: readonly EpisodeChange[]): EpisodeChanges =>
  Object.fromEntries(changes.map((change) => [episodeKey(change), change]));

/**
 * An unrated mark becomes an empty array, which `flatMap` drops, so it doesn't count as zero in an
 * average.
 */
export const ratingsOf = (marks: readonly EpisodeMark[]) =>
  marks.flatMap(({ rating }) => rating ?? []);

/**
 * Needs at least one rating, because an empty list would divide 0 by 0. Ratings of 7, 8 and 8.5
 * add up to 23.5 and give "7.8".
 */
export const averageText = (ratings: readonly number[]) =>
  (ratings.reduce((sum, rating) => sum + rating, 0) / ratings.length).toFixed(1);

type Progress = Pick<WatchEntry, 'title' | 'episodes'>;

/** The provider's episodes, plus watched ones that it no longer lists. */
export function listEntryEpisodes(entry: Progress): readonly Episode[] {
  const { byKey, listed } = indexOfReleases(entry.title.releases);
  const unlisted: Episode[] = [];
  marksByKey(entry).forEach(({ season, episode }, key) => {
    if (byKey.has(key)) return;
    unlisted.push({ season, episode, date: null, name: 'not in the current episode list' });
  });
  // Without extra marks this is the cached array itself, so callers must not sort or change it in
  // place.
  return unlisted.length === 0 ? listed : [...listed, ...unlisted].sort(byNumber);
}

/** In airing order, without specials and undated episodes. */
export function airedEpisodes({ title }: Progress, today = utcToday()): Episode[] {
  const { inAiringOrder } = indexOfReleases(title.releases);
  // An episode dated `today` already counts as aired.
  return inAiringOrder.filter(({ date }) => date !== null && date <= today);
}

/** The episode after the last marked one. Skipped episodes before that are never next. */
export function nextEpisode(entry: Progress, today = utcToday()): TitleRelease | null {
  const aired = airedEpisodes(entry, today);
  const marks = marksByKey(entry);
  // With five aired episodes and marks on the first and third, the last marked index is 2, so
  // index 3, the fourth episode, is next. Without marks, -1 + 1 gives the first episode. After the
  // last aired episode the index is out of range, and the result is null.
  const next = aired[aired.findLastIndex((episode) => marks.has(episodeKey(episode))) + 1];
  return next ? { ...next, kind: 'episode', precision: 'date' } : null;
}

/**
 * Applies the changes in order to a copy of the marks and derives the dependent fields from the
 * result. The given entry stays untouched, so it can serve as the base for another merge.
 */
export function mergeEpisodeChanges(
  entry: WatchEntry,
  changes: readonly EpisodeChange[],
  today = utcToday(),
): WatchEntry {
  // Copied because the cached map still describes the original entry.
  const marks = new Map(marksByKey(entry));
  for (const { watched, season, episode, ...given } of changes) {
    const key = episodeKey({ season, episode });
    const before = marks.get(key);
    // Rating an episode that is already marked keeps its original day. Only a new mark without a
    // given day gets `today`.
    const watched_on = given.watched_on ?? before?.watched_on ?? today;
    // `??` alone would not do here: a given null must clear the rating, while undefined must keep
    // it.
    const rating = given.rating === undefined ? (before?.rating ?? null) : given.rating;
    if (watched) marks.set(key, { season, episode, watched_on, rating });
    else marks.delete(key);
  }
  const merged = { ...entry, episodes: [...marks.values()].sort(byNumber) };
  // Stores the finished map for the new array, so that `nextEpisode` below and a following merge
  // don't rebuild it. The map must not change after this.
  indexedMarks.set(merged.episodes, marks);
  // The count includes specials and replaces a manual count.
  return { ...merged, episodes_watched: marks.size, next_episode: nextEpisode(merged, today) };
}

const byNumber = (a: EpisodeNumber, b: EpisodeNumber) =>
  a.season - b.season || a.episode - b.episode;

type Dated = Pick<TitleRelease, 'date' | 'season' | 'episode'>;

/**
 * Sorts by day, then by season and episode. A missing day counts as an empty text and comes first,
 * and missing numbers count as 0.
 */
export function compareReleases(a: Dated, b: Dated): number {
  if (a.date !== b.date) return (a.date ?? '') < (b.date ?? '') ? -1 : 1;
  return (a.season ?? 0) - (b.season ?? 0) || (a.episode ?? 0) - (b.episode ?? 0);
}

/** The next release of each title, the earliest first. */
export function firstReleasePerTitle(items: readonly CalendarItem[], from: string): CalendarItem[] {
  const first = new Map<string, CalendarItem>();
  // `filter` also makes a copy, so the sort below doesn't reorder the caller's array.
  const coming = items.filter(({ release }) => release.date >= from);
  for (const item of coming.sort((a, b) => compareReleases(a.release, b.release))) {
    // A title outside the library has no entry id, so its name stands in. Two such titles with the
    // same name count as one.
    const key = item.entry_id ?? item.title.name;
    // The items arrive sorted, so the first one per key is the earliest. The map keeps the order
    // of insertion, which leaves the result sorted too.
    if (!first.has(key)) first.set(key, item);
  }
  return [...first.values()];
}

/** The only release of a title without an episode list. */
export function openingRelease(isFilm: boolean, date: string): CalendarItem['release'] {
  const opening = isFilm
    ? ({ kind: 'movie', name: 'Movie release' } as const)
    : ({ kind: 'premiere', name: 'Series premiere' } as const);
  return { ...opening, date, precision: 'date', season: null, episode: null };
}
