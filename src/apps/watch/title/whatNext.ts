/*
 * Works out a title's standing from its entry and a given day, with no state or side effects.
 * Films and titles without an episode list are settled first. For the rest, the marks are compared
 * with the list, and the first matching rule wins, so the order of the checks decides between
 * states that could both apply.
 */
import {
  airedEpisodes,
  compareReleases,
  type Episode,
  episodeKey,
  formatRunTime,
  hasEpisodeList,
  isNumbered,
  listEntryEpisodes,
  marksByKey,
  type WatchEntry,
} from '../records.ts';

/** `unfinished`: all episodes known to have aired are marked, but undated ones aren't. */
export type Standing =
  | { state: 'film' | 'counted' }
  | ({ state: 'next' | 'waiting'; episode: Episode } & ListProgress)
  | ({ state: 'finished' | 'unfinished' | 'gap' } & ListProgress);

/**
 * Spread into each state that rests on an episode list. The card tests for `listed` to decide
 * whether to draw the progress bar.
 */
interface ListProgress {
  listed: number;
  /** "4 left · about 3h 20m" */
  left: string;
}

/** The user's progress with a title. */
export function standingOf(entry: WatchEntry, today: string): Standing {
  const { title, next_episode } = entry;
  if (title.kind === 'movie') return { state: 'film' };
  if (!hasEpisodeList(title)) return { state: 'counted' };

  const list = listEntryEpisodes(entry);
  const marks = marksByKey(entry);
  const isMarked = (episode: Episode) => marks.has(episodeKey(episode));
  // True as well when nothing has aired yet, since `every` accepts an empty list. Such a title can
  // then be waiting for its first episode.
  const isCaughtUp = airedEpisodes(entry, today).every(isMarked);
  // An episode dated today isn't upcoming, and undated ones are left out. The filter makes a new
  // array, so sorting doesn't reorder `list`.
  const [upcoming] = list.filter(({ date }) => date !== null && date > today).sort(compareReleases);
  const awaited = isCaughtUp ? upcoming : undefined;
  const progress = {
    listed: list.length,
    left: leftText(list.length - marks.size, awaited !== undefined, title.runtime_minutes),
  };

  // Comes first, so an episode to watch now outranks one that is still to air.
  if (isNumbered(next_episode)) return { state: 'next', episode: next_episode, ...progress };
  if (awaited) return { state: 'waiting', episode: awaited, ...progress };
  if (!isCaughtUp) return { state: 'gap', ...progress };
  // Season 0 doesn't have to be marked, but at least one mark must exist, or a list with nothing
  // outside season 0 would count as finished untouched.
  const isFinished = marks.size > 0 && list.every((one) => one.season === 0 || isMarked(one));
  return { state: isFinished ? 'finished' : 'unfinished', ...progress };
}

function leftText(count: number, isWaiting: boolean, minutes: number | null): string {
  // Also covers more marks than listed episodes, which would make the count negative.
  if (count <= 0) return 'Nothing left';
  if (isWaiting) return `${count} not aired yet`;
  // With 4 episodes of 50 minutes, 200 minutes give "4 left · about 3h 20m". A run time of null or
  // 0 leaves the estimate out.
  return minutes ? `${count} left · about ${formatRunTime(count * minutes)}` : `${count} left`;
}
