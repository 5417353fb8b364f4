/*
 * Groups a title's episodes by season and notes for each season which have aired and which of
 * those lack a mark. The result depends on nothing but the entry and the day passed in.
 */
import {
  type Episode,
  episodeKey,
  listEntryEpisodes,
  marksByKey,
  type WatchEntry,
} from '../records.ts';

export interface Season {
  number: number;
  name: string;
  episodes: Episode[];
  /** Includes undated episodes, since they can be ticked. */
  aired: Episode[];
  /** The aired episodes that aren't marked. */
  unmarked: Episode[];
}

/**
 * The dates are compared as text, which needs both in the same year-first form with leading zeros.
 * An episode dated today counts as aired.
 */
export const isStillToAir = ({ date }: Episode, today: string) => date !== null && date > today;

/** In order, with the specials last. */
export function seasonsOf(entry: WatchEntry, today: string): Season[] {
  const marks = marksByKey(entry);
  const seasons = new Map<number, Season>();
  for (const episode of listEntryEpisodes(entry)) {
    const number = episode.season;
    const name = number === 0 ? 'Specials' : `Season ${number}`;
    const season = seasons.get(number) ?? { number, name, episodes: [], aired: [], unmarked: [] };
    seasons.set(number, season);
    season.episodes.push(episode);
    if (isStillToAir(episode, today)) continue;
    season.aired.push(episode);
    // `unmarked` is thus a part of `aired`, and `aired` of `episodes`, which is why their lengths
    // can be subtracted from one another.
    if (!marks.has(episodeKey(episode))) season.unmarked.push(episode);
  }
  // Compares just whether a season is number 0. The sort is stable, so the others keep the order
  // in which they were listed.
  return [...seasons.values()].sort((a, b) => Number(a.number === 0) - Number(b.number === 0));
}
