/*
 * Checks when a connection gives up on a silent stream. Each case replays chunks and polls on a
 * fake clock that stands still meanwhile, then moves it to just before the limit and onto it. The
 * polls go through a real query cache, because that is where the connection listens.
 */
import { expect, test, vi } from 'vitest';
import { createQueryCache } from '#/api/queryCache.ts';
import { activityRead } from '../client.ts';
import type { ChatActivity } from '../records.ts';
import { openConnection } from './connection.ts';

const idle: Partial<ChatActivity> = { running: false };
const writing = (text: string): Partial<ChatActivity> => ({ running: true, text, steered: [] });
/**
 * Has the same text as `writing('One')`, so a steered message alone must not count as progress.
 */
const steered = { ...writing('One'), steered: [{ id: 's' }] } as Partial<ChatActivity>;

/** What happens on one connection, in order: a chunk of its stream, or a poll of the activity. */
test.each<[string, ('piece' | Partial<ChatActivity>)[], number | undefined]>([
  ['nothing at all', [], 15],
  ['nothing, and no reply elsewhere', [idle, idle], 15],
  ['less than the activity tells', ['piece', writing('One'), writing('One two')], 3],
  ['no end, though the reply has ended', ['piece', idle], 3],
  ['no answer, though the reply has ended', [writing('One'), idle], 3],
  ['a late piece', ['piece', writing('One'), writing('One two'), 'piece'], undefined],
  ['nothing during a long step', ['piece', writing('One'), writing('One'), steered], undefined],
])('a stream that brings %s is given up after %s seconds', async (_, steps, seconds) => {
  vi.useFakeTimers();
  const cache = createQueryCache();
  const connection = openConnection(cache, 'ann');
  connection.follow('chat');
  for (const step of steps) {
    if (step === 'piece') connection.heard();
    else
      await cache.fetchQuery({ ...activityRead('ann', 'chat'), queryFn: () => step, staleTime: 0 });
  }
  // For 15 seconds, the signal must be open at 14,999 ms and aborted at 15,000. Without a limit,
  // it must stay open for an hour.
  vi.advanceTimersByTime((seconds ?? 3600) * 1000 - 1);
  expect(connection.signal.aborted).toBe(false);
  vi.advanceTimersByTime(1);
  expect(connection.signal.aborted).toBe(seconds !== undefined);
  connection.close();
  vi.useRealTimers();
});
