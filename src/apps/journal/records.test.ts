/*
 * Checks the journal's helpers for titles, previews, items, day bounds, the waiting text and the
 * feed's pages. Small builders supply complete entries and pages, so that a test names only the
 * fields it is about.
 */
import { QueryClient } from '@tanstack/react-query';
import { afterEach, expect, test, vi } from 'vitest';
import { dayBounds } from './days.ts';
import { addToFeed, type Feed, feedEntries, keepingKnownEntries } from './feedPages.ts';
import { journalKeys } from './keys.ts';
import { entryText, type JournalEntry, noteItems, voiceItems } from './records.ts';
import { reflectionWaitingText } from './reflection/waitingText.ts';
import { entryPreview, entryTitle } from './summary.ts';

const entry = (given: Partial<JournalEntry>): JournalEntry => ({
  id: 'a',
  occurred_at: '2026-03-09T09:00:00Z',
  revision: 1,
  items: [],
  note: null,
  preset_name: null,
  ...given,
});

// Otherwise the time zone stubbed below would carry over into later tests.
afterEach(() => vi.unstubAllEnvs());

// Each row holds the text, the title and the preview. The first block or line becomes the title,
// and the rest is joined: a paragraph and a list give `First · one two`. Empty text gets the title
// of a voice note.
test.each([
  ['# A *good* day\n\nFirst\n\n- one\n- **two**', 'A good day', 'First · one two'],
  ['First   line\r\nsecond line', 'First line', 'second line'],
  ['---\n\n> Said\n>\n> twice\n\n| A | B |\n|---|---|\n| 1 | 2 |', 'Said twice', 'A B'],
  ['```\nlet *a*\nb\n```', 'let *a*', 'b'],
  ['', 'Voice note', ''],
])('title and preview of %j', (text, title, preview) => {
  const written = entry({ items: noteItems(text) });
  expect([entryTitle(written), entryPreview(written)]).toEqual([title, preview]);
});

test('notes are joined, and fields of the wrong type are ignored', () => {
  // The `note` field is only a fallback, so `c` doesn't appear beside the note items.
  expect(entryText(entry({ items: [...noteItems('a'), ...noteItems('b')], note: 'c' }))).toBe(
    'a\n\nb',
  );
  // The numeric text is skipped, which brings in `note`. Of the two attachments only the one with
  // a string id remains, and its numeric caption is replaced by the default.
  const odd = entry({
    note: 'Held by the server',
    items: [
      { item_type: 'note', position: 0, payload: { text: 7 } },
      { item_type: 'attachment_ref', position: 1, payload: { kind: 'audio', asset_id: 7 } },
      {
        item_type: 'attachment_ref',
        position: 2,
        payload: { kind: 'audio', asset_id: 'x', caption: 7 },
      },
    ],
  });
  expect(entryText(odd)).toBe('Held by the server');
  expect(voiceItems(odd)).toEqual([{ assetId: 'x', caption: 'Voice note', transcript: '' }]);
});

// The first day lasts 23 hours and the second 25, so adding 24 hours to midnight would miss both
// ends.
test.each([
  ['2026-03-29', '2026-03-28T23:00:00.000Z', '2026-03-29T21:59:59.999Z'],
  ['2026-10-25', '2026-10-24T22:00:00.000Z', '2026-10-25T22:59:59.999Z'],
])('%s lasts from midnight to midnight, even if the clocks change', (day, since, until) => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  expect(dayBounds(day)).toEqual({ since, until });
});

test('the waiting text changes after 5, 15 and 30 seconds', () => {
  // Compares each second with the one before, starting with 0 against -1, and keeps those at which
  // the text changes.
  const changes = Array.from({ length: 60 }, (_, second) => second).filter(
    (second) => reflectionWaitingText(second) !== reflectionWaitingText(second - 1),
  );
  expect(changes).toEqual([5, 15, 30]);
});

/**
 * The day must be a single digit. It is also the id, so an order of entries can be written as a
 * short string.
 */
const onDay = (day: number) => entry({ id: `${day}`, occurred_at: `2026-03-0${day}T09:00:00Z` });
const feedOf = (...pages: number[][]): Feed => ({
  pages: pages.map((days) => ({ entries: days.map(onDay), wasFull: true })),
  pageParams: [],
});

test('the feed shows each entry once, and a new one first, whatever the order of the others', () => {
  const cache = new QueryClient();
  // Entry 8 is on both pages, as if paging had shifted between two requests.
  cache.setQueryData(journalKeys.feed('j'), feedOf([6, 8], [8, 3]));
  // 4 is added before 9, so 9 ends up first, then 4, then the cached 6, 8 and 3 in their old
  // order.
  for (const day of [4, 9]) addToFeed(cache, 'j', onDay(day));
  const shown = feedEntries(cache.getQueryData(journalKeys.feed('j')));
  expect(shown.map(({ id }) => id).join('')).toBe('94683');
});

test('an entry that has only moved to the next page is not parsed again', () => {
  const before = feedOf([8, 6], [3]);
  const after = keepingKnownEntries(before, feedOf([9, 8], [6, 3]));
  // `toBe` checks identity: entry 6 moved from the first page to the second and must still be the
  // same object.
  expect(after.pages[1]?.entries[0]).toBe(before.pages[0]?.entries[1]);
});
