/*
 * Checks the day labels and preview lines of the chat list. The table's times carry no zone, so
 * they are read as local time and the cases cross midnight wherever the tests run.
 */
import { expect, test } from 'vitest';
import type { ChatSession } from '../records.ts';
import { groupChatsByDay, previewLine } from './records.ts';

/**
 * Lets a case give just the fields that matter to it; the others are undefined, whatever the type
 * says.
 */
const chat = (given: Partial<ChatSession>) => given as ChatSession;

// 8 March 2026 is a Sunday.
test.each([
  ['2026-03-08T23:30', '2026-03-09T00:10', 'Yesterday'],
  ['2026-03-08T23:30', '2026-03-10T09:00', 'Last week'],
  ['2026-03-09T00:00', '2026-03-15T09:00', 'Earlier this week'],
  ['2026-03-20T09:00', '2026-03-09T09:00', 'Today'],
  ['2026-03-01T23:59', '2026-03-09T09:00', 'March'],
  ['2025-01-05T09:00', '2026-03-09T09:00', 'January 2025'],
])('a chat of %s is on %s under %s', (updated, now, label) => {
  // Stored times are ISO strings in UTC, while the labels follow local days.
  const updated_at = new Date(updated).toISOString();
  expect(groupChatsByDay([chat({ updated_at })], Date.parse(now))).toMatchObject([{ label }]);
});

test('a preview has no Markdown syntax, and shows when it is by the user', () => {
  const text = '## A **bold** `word` #1';
  expect(previewLine(chat({ preview: { role: 'assistant', text } }))).toBe('A bold word #1');
  expect(previewLine(chat({ preview: { role: 'user', text: '> Hi' } }))).toBe('You: Hi');
});
