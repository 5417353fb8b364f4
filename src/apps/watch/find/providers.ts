/*
 * Maps each kind of title to the providers that can be searched for it and the formats they offer,
 * then turns the choice into a request. A choice starts from choiceForKind, its alternatives come
 * from providersFor and formatsFor, and searchOf reduces it to the fields of a search.
 */
import type { MetadataProvider, ProviderSearch, WatchKind } from '../records.ts';

/** Where to search. An empty format means all formats. */
export interface SearchChoice {
  kind: WatchKind;
  provider: MetadataProvider;
  format: string;
}

export const choiceForKind: Record<WatchKind, SearchChoice> = {
  movie: { kind: 'movie', provider: 'cinemeta', format: 'movie' },
  tv: { kind: 'tv', provider: 'tvmaze', format: 'tv' },
  anime: { kind: 'anime', provider: 'jikan', format: '' },
};

const providers: { value: MetadataProvider; label: string; kinds: WatchKind[] }[] = [
  { value: 'cinemeta', label: 'Cinemeta (movies)', kinds: ['movie', 'anime'] },
  { value: 'jikan', label: 'Jikan / MyAnimeList', kinds: ['anime'] },
  { value: 'tmdb', label: 'TMDB', kinds: ['movie', 'tv', 'anime'] },
  { value: 'tvmaze', label: 'TVmaze', kinds: ['tv', 'anime'] },
];

/**
 * TMDB is listed only with hasTmdb, so anime without it gives cinemeta, jikan and tvmaze.
 */
export const providersFor = (kind: WatchKind, hasTmdb: boolean) =>
  providers.filter(({ value, kinds }) => kinds.includes(kind) && (hasTmdb || value !== 'tmdb'));

/** Empty if there is nothing to choose. */
export function formatsFor({ kind, provider }: SearchChoice) {
  if (kind !== 'anime' || (provider !== 'tmdb' && provider !== 'jikan')) return [];
  return [
    ...(provider === 'jikan'
      ? [{ value: '', label: 'All formats (including OVA and specials)' }]
      : []),
    { value: 'tv', label: 'Series, OVA and specials' },
    { value: 'movie', label: 'Film' },
  ];
}

export function searchOf(query: string, { kind, provider, format }: SearchChoice): ProviderSearch {
  const search = { query: query.trim(), kind, provider };
  // Decided before the format is read, so a movie choice with format 'tv' still asks for 'movie'.
  if (provider === 'cinemeta' || kind === 'movie') return { ...search, media_type: 'movie' };
  // An empty format becomes undefined, so Jikan with '' sets no media type.
  return { ...search, media_type: provider === 'tvmaze' ? 'tv' : format || undefined };
}
