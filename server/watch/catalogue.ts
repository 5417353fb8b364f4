/*
 * Plays the part of the metadata providers by turning invented works into titles with dates,
 * episodes and a source. A search filters the works and describes each match; an import or a
 * refresh finds one work by its id and describes that. Dates are counted from the moment passed
 * in, while episode names and cast are drawn from a generator seeded with the work's id, so they
 * stay the same from call to call.
 */
import {
  type MetadataProvider,
  type MetadataSource,
  openingRelease,
  type ProviderSearch,
  type TitleRelease,
  utcToday,
  type WatchTitle,
} from '#/apps/watch/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { found } from '../family.ts';
import { seededRandom } from '../sampling.ts';
import { type Work, works } from './works.ts';

export const workAt = ({ external_id }: Pick<MetadataSource, 'external_id'>): Work =>
  found(
    works.find(({ id }) => id === external_id),
    'Title',
  );

/**
 * Seasons decide this, not the kind: an anime film such as The Cloud Shepherd has none and counts
 * as a movie.
 */
const mediaTypeOf = (work: Work) => (work.seasons ? 'tv' : 'movie');
const usualProviders = { movie: 'cinemeta', tv: 'tvmaze', anime: 'jikan' } as const;

export const sourceOf = (
  work: Work,
  provider: MetadataProvider = usualProviders[work.kind],
): MetadataSource => ({ provider, media_type: mediaTypeOf(work), external_id: work.id });

/** Also searches genres, because nobody knows the names of invented titles. */
export function searchCatalogue(search: ProviderSearch, now: Date): WatchTitle[] {
  const { query, kind, provider, media_type } = search;
  return works
    .filter(
      (work) =>
        work.kind === kind &&
        (!media_type || media_type === mediaTypeOf(work)) &&
        [work.name, ...work.genres].join(' ').toLowerCase().includes(query.toLowerCase()),
    )
    .map((work) => describeWork(work, sourceOf(work, provider), now));
}

/** The title as a provider would return it today. */
export function describeWork(work: Work, source: MetadataSource, now: Date): WatchTitle {
  // With today at 2026-03-09, a work that opens in 26 days gets 2026-04-04. A null here leaves the
  // year and the episode dates null too, and no opening release is listed.
  const opening = work.opens === null ? null : addDays(utcToday(now), work.opens);
  return {
    name: work.name,
    kind: work.kind,
    year: opening ? Number(opening.slice(0, 4)) : null,
    cover_url: work.hasNoCover ? null : `/api/v1/watch/covers/${work.id}`,
    synopsis: work.synopsis,
    genres: work.genres,
    episode_count: work.seasons?.reduce((sum, count) => sum + count) ?? null,
    runtime_minutes: work.minutes,
    releases: [
      ...(opening ? [openingRelease(!work.seasons, opening)] : []),
      ...episodesOf(work, opening),
    ],
    source,
    source_url: `https://example.org/titles/${work.id}`,
    fetched_at: now.toISOString(),
  };
}

// biome-ignore format: a list of words
const firstWords = ['The Last', 'A Borrowed', 'The Second', 'An Honest', 'The Missing', 'A Small', 'The Longest', 'Another', 'The Wrong', 'A Quiet', 'The Open'];
// biome-ignore format: a list of words
const lastWords = ['Key', 'Tide', 'Letter', 'Morning', 'Promise', 'Guest', 'Map', 'Winter', 'Door', 'Signal', 'Supper', 'Bridge', 'Mistake'];

function episodesOf(work: Work, opening: string | null): TitleRelease[] {
  // Two lists of different prime lengths: no name is repeated within 143 episodes.
  let turn = seededRandom(work.id).between(0, 142);
  // Episodes are a week apart, so episode 3 comes 14 days after the first of its season. The
  // running turn is shared between seasons, which lets names go on changing from one season to the
  // next.
  const season = (number: number, count: number, daysLater: number) =>
    Array.from({ length: count }, (_, index): TitleRelease => {
      turn += 1;
      return {
        kind: 'episode',
        season: number,
        episode: index + 1,
        date: opening && addDays(opening, daysLater + index * 7),
        name: `${firstWords[turn % firstWords.length]} ${lastWords[turn % lastWords.length]}`,
        precision: 'date',
      };
    });
  // Seasons start 364 days apart, exactly 52 weeks, so they keep their weekday. Specials become
  // season 0 and come last: drawn earlier, they would shift the names of the regular episodes.
  return [
    ...(work.seasons ?? []).flatMap((count, index) => season(index + 1, count, index * 364)),
    ...season(0, work.specials ?? 0, 200),
  ];
}

// biome-ignore format: a list of names
const players = ['Ines Valcourt', 'Tomas Ekwall', 'Mara Oduya', 'Piet Lindqvar', 'Noor Castellane', 'Juno Aldersey', 'Rui Hallamore', 'Edda Marwick'];

export function castOf(work: Work): string[] {
  // The highest start is 5, which still leaves three of the eight names.
  const first = seededRandom(work.id).between(0, players.length - 3);
  return players.slice(first, first + 3);
}
