/*
 * Feeds byte streams to `readEventStream` to check what it parses, wherever the chunks are cut,
 * and how it cleans up.
 */
import { expect, test } from 'vitest';
import { readEventStream } from './eventStream.ts';

/**
 * `lost` has no data line, so it yields nothing and its name is reset: the bare `data` after it
 * gives a `message` with empty data.
 */
const text = [
  'event: phase\ndata: {}\n\n',
  'data: a\r\n: a comment\r\ndata:b\r\ndata:  ü€😀\r\n\r\n',
  'event: lost\r\rdata\r\r',
  'id: 7\nretry: 1\nevent:\ndata: x\n\n',
  'data: never closed\n',
].join('');

const events = [
  { event: 'phase', data: '{}' },
  { event: 'message', data: 'a\nb\n ü€😀' },
  { event: 'message', data: '' },
  { event: '', data: 'x' },
];

// Chunks of one byte split each `\r\n` and each multi-byte character; 10,000 bytes hold the whole
// text at once.
test.each([1, 2, 3, 7, 10_000])('reads the same events in chunks of %i bytes', async (size) => {
  const bytes = new TextEncoder().encode(text);
  const chunks = Array.from({ length: Math.ceil(bytes.length / size) }, (_, index) =>
    bytes.slice(index * size, (index + 1) * size),
  );
  const body = new ReadableStream({
    pull: (stream) => {
      const next = chunks.shift();
      if (next) stream.enqueue(next);
      else stream.close();
    },
  });
  const read = [];
  for await (const event of readEventStream(body)) read.push(event);
  expect(read).toEqual(events);
});

test('yields each event once it is complete, and releases the stream when the caller stops', async () => {
  let cancelled = false;
  const body = new ReadableStream({
    start: (stream) => stream.enqueue(new TextEncoder().encode('data: first\n\n')),
    cancel: () => {
      cancelled = true;
    },
  });
  for await (const event of readEventStream(body)) {
    expect(event.data).toBe('first');
    // Leaving the loop runs the `finally` in `readLines`, which cancels the stream and then
    // unlocks it.
    break;
  }
  expect(cancelled).toBe(true);
  expect(body.locked).toBe(false);
});
