/*
 * Checks how a chat's events are worded, when the message being answered gets a bubble of its own,
 * and how often a chat is marked as read. The first two tests call functions directly with made-up
 * records. The third puts stubs in place of `document` and `fetch`, and its steps build on each
 * other, since one marker keeps its state from first to last.
 */
import { expect, test, vi } from 'vitest';
import { createQueryCache } from '#/api/queryCache.ts';
import type { ChatEvent, ChatMessage } from '../records.ts';
import { eventText } from './log.ts';
import { pendingBubble } from './shownRun.ts';
import { createReadMarker } from './useReadMarker.ts';

test.each<[string, ChatEvent['detail'], string]>([
  ['followup', { action: 'saved', schedule: 'Mondays' }, 'Follow-up updated · Mondays'],
  ['followup', { action: 'pause', schedule: 'Mondays' }, 'Follow-up paused'],
  ['moved', { name: 'Move' }, 'Ostrel moved this chat to Move'],
  ['coloured', { after: 'blue' }, 'Ostrel changed this chat to blue'],
])('describes the event %s', (kind, detail, text) => {
  expect(eventText({ id: '', kind, detail, actor: 'agent', created_at: '' })).toBe(text);
});

test('the message being answered is shown once, and a scheduled instruction never', () => {
  // The message starts at '2', and each stamp adds a stored message with the same text. One from
  // '1' is older and leaves the bubble, while one from '2' counts as the message itself and
  // removes it.
  const bubble = (content: string, ...stamps: string[]) => {
    const message = { content, files: [], skill: null, startedAt: '2' };
    const stored = stamps.map(
      (created_at): ChatMessage => ({ id: '', role: 'user', content, created_at }),
    );
    return pendingBubble({ message, isOwn: false, phase: 'tool', segments: [] }, stored)?.content;
  };
  expect(bubble('Yes', '1')).toBe('Yes');
  expect(bubble('Yes', '1', '2')).toBeUndefined();
  // No stamps are given, so it is the bracketed start of the text that hides the bubble, not a
  // stored copy.
  expect(bubble(`[Scheduled follow-up ${'a'.repeat(36)}]\nLook`)).toBeUndefined();
});

test('a chat is marked read by one request at a time, and after a failure only once it changes', async () => {
  const page = { visibilityState: 'visible' };
  const request = vi.fn(async () => new Response(null, { status: 204 }));
  vi.stubGlobal('document', page);
  vi.stubGlobal('fetch', request);
  const marker = createReadMarker(createQueryCache(), 'user');
  const requestsOf = async (...marks: { forced?: boolean }[]) => {
    request.mockClear();
    await Promise.all(marks.map(marker.mark));
    return request.mock.calls.length;
  };
  marker.show('chat', '1');
  expect(await requestsOf({}, {}, {})).toBe(2);

  request.mockRejectedValue(new TypeError('Failed to fetch'));
  expect(await requestsOf({}, {})).toBe(1);
  // The failure holds back a plain mark while the chat is still at '1'; a forced one is sent all
  // the same.
  expect(await requestsOf({})).toBe(0);
  expect(await requestsOf({ forced: true })).toBe(1);
  marker.show('chat', '2');
  page.visibilityState = 'hidden';
  expect(await requestsOf({})).toBe(0);
  page.visibilityState = 'visible';
  expect(await requestsOf({})).toBe(1);
});
