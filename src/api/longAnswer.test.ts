/*
 * Checks the reader of long answers against a stubbed `fetch`: which objects it reuses between two
 * reads, and that cutting an answer into pieces loses nothing.
 */
import { expect, test, vi } from 'vitest';
import { longAnswerReader, requestLongData } from './longAnswer.ts';

test('an unchanged answer gives the same objects, and a changed one reuses most of them', async () => {
  const reader = longAnswerReader<object[]>();
  // Each read needs a new `Response`, because a body can be read only once.
  const read = (answer: Response) => {
    vi.stubGlobal('fetch', async () => answer);
    return reader({ url: '/list', method: 'GET' });
  };
  const list = (last: string) => Response.json({ data: [{ text: 'a' }, { text: last }] });
  const first = await read(list('b'));
  expect(await read(list('b'))).toBe(first);
  const changed = await read(list('c'));
  expect(changed[0]).toBe(first[0]);
  expect(changed[1]).toEqual({ text: 'c' });
  await expect(read(new Response('<html>'))).rejects.toThrow(TypeError);
});

/**
 * Each text takes about 1950 bytes as JSON, so 500 of them far exceed the 400,000 parsed per frame
 * and the list has to be cut. The quotation marks, brackets and final backslash inside the texts
 * must not be mistaken for the end of a record.
 */
const records = Array.from({ length: 500 }, (_, id) => [
  { id, text: `${'é"},{"… ],'.repeat(130)}\\`, steps: [{ id }, { id }] },
  [id, null],
]).flat();

test.each([
  ['a list', { data: records }],
  ['a list with more behind it', { data: [1, 2], more: records }],
  ['no list', { data: { records } }],
])('a long answer is parsed completely: %s', async (_, answer) => {
  vi.stubGlobal('fetch', async () => Response.json(answer));
  expect(await requestLongData({ url: '/list', method: 'GET' })).toEqual(answer.data);
});
