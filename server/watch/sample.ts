/*
 * Fills a new user's library with entries in different states: finished, dropped, paused, planned
 * and half watched. Each catalogue work is described as of today, its first aired episodes are
 * turned into marks, and the library stores the result. Since dates are counted back from today,
 * the sample looks equally recent whenever it is written. The tests rely on several of these
 * entries.
 */
import { randomUUID } from 'node:crypto';
import {
  airedEpisodes,
  type EpisodeMark,
  utcToday,
  type Viewing,
  type WatchEntry,
} from '#/apps/watch/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import type { Sample } from '../family.ts';
import { describeWork, sourceOf, workAt } from './catalogue.ts';
import { Library } from './library.ts';

interface Given extends Partial<WatchEntry> {
  /** So many episodes are marked from the first on, but for the one at the place `skipped`. */
  seen?: number;
  /**
   * Counted from zero, so 3 leaves out the fourth episode.
   */
  skipped?: number;
}

/** Entries go by the ids of their works, so that tests and pictures can name them. */
export const writeSampleLibrary: Sample = (services, userId) => {
  const library = new Library(services, userId);
  const today = utcToday(services.now());
  // Season and episode are null because these viewings are of a whole film.
  const viewing = (daysAgo: number, note = ''): Viewing => ({
    id: randomUUID(),
    watched_on: addDays(today, -daysAgo),
    season: null,
    episode: null,
    note,
  });
  const add = (id: string, { seen = 0, skipped, ...given }: Given) => {
    const work = workAt({ external_id: id });
    const title = describeWork(work, sourceOf(work), services.now());
    // The place is counted before the skipped episode is removed, so skipping one doesn't move the
    // ratings of the others. Places 2, 6 and 10 get 8.5, 7.5 and 8; those between them get none.
    // Each mark is dated one day after the episode aired.
    const episodes = airedEpisodes({ title, episodes: [] }, today)
      .slice(0, seen)
      .map<EpisodeMark>(({ season, episode, date }, place) => ({
        season,
        episode,
        watched_on: addDays(date ?? today, 1),
        rating: place % 4 === 2 ? 7.5 + (place % 3) / 2 : null,
      }))
      .filter((_, place) => place !== skipped);
    // The work's id replaces the random one that add() would give, and the remaining fields
    // override the library's defaults.
    library.add(title, { id, episodes, ...given });
  };

  add('paper-lighthouse', {
    status: 'completed',
    rating: 9.5,
    labels: ['comfort', 'favourite'],
    review:
      '# Better every time\n\nAlmost nothing happens, and I would not cut a minute.\n\n- the scene with the **foghorn**\n- the neighbour who never asks',
    history: [
      viewing(700),
      viewing(210, 'With Mara, who cried.'),
      viewing(9, 'Between the boxes.'),
    ],
  });
  add('the-last-ferry-to-alcantara', {
    status: 'completed',
    rating: 8.5,
    labels: ['lisbon'],
    review: 'The reason for the Lisbon fund. *Walk the same way along the river.*',
    history: [viewing(120), viewing(16, 'Noted the streets this time.')],
  });
  add('a-quiet-heist', { status: 'completed', rating: 7, history: [viewing(45)] });
  add('northern-static', { status: 'dropped', rating: 4 });
  // The next six films make up the film watchlist that a test expects in the order 80, 60, 40.
  add('the-winter-tenant', { priority: 20 });
  add('uphill-both-ways', { priority: 60, labels: ['bicycle'] });
  add('orbit-of-small-things', { priority: 80 });
  add('low-tide-waltz', { priority: 40, labels: ['cinema'] });
  add('the-glass-orchard', { priority: 30, labels: ['cinema'] });
  add('what-the-heron-saw', { priority: 5, labels: ['cinema'] });
  add('signal-hill', { priority: 50 });
  add('the-long-thaw', { status: 'completed', rating: 8.5, seen: 6 });
  add('open-plan', { status: 'dropped', seen: 3 });
  add('clockwork-koi', { status: 'completed', rating: 9, seen: 13, labels: ['favourite'] });
  add('tales-from-the-tram', { priority: 10, labels: ['lisbon'] });
  // A count without marks: it stays 9 through edits until the first episode is marked.
  add('cold-case-kitchen', { status: 'paused', episodes_watched: 9 });
  // Has no source and no episode list, so its count can only be typed.
  library.addByHand(
    { name: 'Portuguese at the Market', kind: 'tv', releases: [] },
    { id: 'portuguese-at-the-market', status: 'watching', episodes_watched: 7, labels: ['lisbon'] },
  );
  // Seven marks with a gap at the fourth episode.
  add('the-night-bakery', { status: 'watching', seen: 8, skipped: 3, labels: ['comfort'] });
  add('ministry-of-weather', { status: 'watching', seen: 8 });
  add('tea-house-at-the-end-of-the-line', { status: 'watching', seen: 7, rating: 8 });
  add('lantern-courier', { status: 'watching', seen: 129 });
  // Thirteen episodes have aired by now, eight in the first season and five in the second, so
  // three are still waiting.
  add('harbour-lights', { status: 'watching', seen: 10, rating: 8, labels: ['with Mara'] });
};
