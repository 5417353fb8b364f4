/*
 * Checks how a history is split into pages and put together again.
 */
import { expect, test } from 'vitest';
import { eventsOfText, textOfPages, toHistoryPages } from './historyPages.ts';

test('a history is kept as pages without a field for each byte, which every later save would look through', async () => {
  // One event per hour, oldest first. 450 of them make pages of 200, 200 and 50, and come back
  // reversed.
  const data = Array.from({ length: 450 }, (_, hour) => ({
    ingredient_id: 1,
    occurred_at: new Date(Date.UTC(2026, 0, 1, hour)).toISOString(),
  }));
  const { pages } = await toHistoryPages(new Blob([JSON.stringify({ data })]));
  expect(pages.map((page) => Object.keys(page).length)).toEqual([0, 0, 0]);
  expect(eventsOfText(textOfPages(pages))).toEqual(data.toReversed());
});
