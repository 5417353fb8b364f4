/*
 * Checks the rules for watch records: what to watch next, how episode changes merge, which release
 * is upcoming, how run times read and what a provider is asked for. Helpers build entries from
 * short texts such as "1:2 2026-03-01", and marks go through the real mergeEpisodeChanges. The day
 * is a fixed constant, so results don't depend on the clock.
 */
import { expect, test } from 'vitest';
import { seasonsOf } from './episodes/seasons.ts';
import { choiceForKind, providersFor, searchOf } from './find/providers.ts';
import {
  type CalendarItem,
  episodeKey,
  firstReleasePerTitle,
  formatRunTime,
  listEntryEpisodes,
  mergeEpisodeChanges,
  type TitleRelease,
  type WatchEntry,
} from './records.ts';
import { standingOf } from './title/whatNext.ts';

const today = '2026-03-09';

/** "1:2 2026-03-01" is an episode with its air date. */
function release(text: string): TitleRelease {
  // Without a date, as in "1:1", date becomes null, which makes an undated episode.
  const [key = '', date = null] = text.split(' ');
  return { ...numbersOf(key), date, kind: 'episode', name: key, precision: 'date' };
}
function numbersOf(key: string) {
  // "1:12" gives season 1 and episode 12. Season 0 stands for the specials.
  const [season = 0, episode = 0] = key.split(':').map(Number);
  return { season, episode };
}
function series(episodes: string[], marks: string[] = []): WatchEntry {
  const title = { kind: 'tv', runtime_minutes: 50, releases: episodes.map(release) };
  const changes = marks.map((key) => ({ ...numbersOf(key), watched: true }));
  // The cast allows an entry with just the fields these tests need; code that reads another field
  // would find undefined.
  return mergeEpisodeChanges({ title, episodes: [] } as unknown as WatchEntry, changes, today);
}
/**
 * The last episode airs today and counts as aired: four times 50 minutes gives the "3h 20m"
 * expected below.
 */
const aired = ['1:1 2026-03-01', '1:2 2026-03-02', '1:3 2026-03-02', `1:4 ${today}`];
const all = ['1:1', '1:2', '1:3', '1:4'];

// A gap is an unmarked episode before a marked one. With 1:1 and 1:3 marked, 1:4 is next and not
// 1:2; with 1:1 and 1:4 marked nothing follows the last mark, so the state is 'gap'.
test.each<[string, string[], string[], object]>([
  ['no list', [], [], { state: 'counted' }],
  [
    'the start',
    aired,
    [],
    { state: 'next', episode: { episode: 1 }, left: '4 left · about 3h 20m' },
  ],
  ['a gap is never next', aired, ['1:1', '1:3'], { state: 'next', episode: { episode: 4 } }],
  ['a gap', aired, ['1:1', '1:4'], { state: 'gap' }],
  ['caught up', [...aired, '1:5 2026-03-10'], all, { state: 'waiting', left: '1 not aired yet' }],
  ['finished', aired, all, { state: 'finished', left: 'Nothing left' }],
  ['finished without the specials', [...aired, '0:1 2026-01-01'], all, { state: 'finished' }],
  ['undated and unmarked', ['1:1', '1:2'], [], { state: 'unfinished', listed: 2 }],
  ['undated and marked', ['1:1', '1:2'], ['1:1', '1:2'], { state: 'finished' }],
  ['only a special', ['0:1'], [], { state: 'unfinished' }],
])('what to watch next: %s', (_name, episodes, marks, standing) => {
  // Compares just the properties a row names, so a row may leave out the text for what is left.
  expect(standingOf(series(episodes, marks), today)).toMatchObject(standing);
});

test('a mark is kept when its episode is no longer listed, and specials are the last season', () => {
  // 1:12 exists only as a mark, yet counts in Season 1 beside the undated 1:1. 2:1 airs after
  // today, so Season 2 has no aired episodes.
  const entry = series(['1:1', '0:1', '2:1 2026-04-01'], ['1:12']);
  expect(listEntryEpisodes(entry).map(episodeKey)).toEqual(['0:1', '1:1', '1:12', '2:1']);
  expect(seasonsOf(entry, today).map(({ name, aired }) => [name, aired.length])).toEqual([
    ['Season 1', 2],
    ['Season 2', 0],
    ['Specials', 1],
  ]);
});

test('a change keeps the day and rating if it omits them, but unmarking clears them', () => {
  const mark = { season: 1, episode: 1, watched: true };
  // Marked a week before today, so that a kept day can be told from a newly set one.
  const rated = mergeEpisodeChanges(series(aired), [{ ...mark, rating: 8 }], '2026-03-02');
  // An omitted rating keeps the 8, while null removes it. In the last row unmarking and marking in
  // one call start afresh, with today and no rating.
  for (const [changes, watched_on, rating] of [
    [[mark], '2026-03-02', 8],
    [[{ ...mark, rating: null }], '2026-03-02', null],
    [[{ ...mark, watched: false }, mark], today, null],
  ] as const) {
    expect(mergeEpisodeChanges(rated, changes, today).episodes).toMatchObject([
      { watched_on, rating },
    ]);
  }
});

test('the upcoming releases include each title once, with its next release', () => {
  const item = (entry_id: string, text: string) =>
    ({ entry_id, release: release(text) }) as CalendarItem;
  // The later release of a comes first, so taking the first item found would fail. The first
  // release of b is already past and must be skipped.
  const items = [
    item('a', '2:2 2026-03-17'),
    item('a', '2:1 2026-03-10'),
    item('b', '1:1 2026-03-08'),
    item('b', '1:2 2026-03-10'),
  ];
  // The order is checked too: b comes before a, though both releases are on 2026-03-10.
  expect(firstReleasePerTitle(items, today)).toEqual([items[3], items[1]]);
});

test('run times', () => {
  // Zero gives no text, full hours leave out the minutes, and 3000 minutes stay 50 hours instead
  // of turning into days.
  expect([0, 59, 60, 61, 3000].map(formatRunTime)).toEqual(['', '59m', '1h', '1h 1m', '50h']);
});

test('each category searches the providers that support it, with the right format', () => {
  expect(providersFor('anime', false).map(({ value }) => value)).toEqual([
    'cinemeta',
    'jikan',
    'tvmaze',
  ]);
  const { movie, anime } = choiceForKind;
  // The last row has a format that contradicts its kind, and the kind wins.
  for (const [choice, mediaType] of [
    [anime, undefined],
    [{ ...anime, format: 'movie' }, 'movie'],
    [{ ...anime, provider: 'cinemeta' }, 'movie'],
    [{ ...anime, provider: 'tvmaze' }, 'tv'],
    [{ ...movie, provider: 'tmdb', format: 'tv' }, 'movie'],
  ] as const) {
    expect(searchOf('x', choice).media_type).toBe(mediaType);
  }
});
