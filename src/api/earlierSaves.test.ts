/*
 * Checks that `memoryFrom` hands answers that were kept by text to the right file.
 */
import { expect, test } from 'vitest';
import { memoryFrom } from './earlierSaves.ts';
import { partOf } from './senders.ts';

test('what an earlier version has sent of several files is not sent again', () => {
  const [sent, waiting] = ['a', 'b'].map((name) => new File([name], name, { lastModified: 1 }));
  const name = JSON.stringify({ name: 'a', size: 1, lastModified: 1 });
  // The key is the file's index or ends with its description; the `known before` entry must not
  // pass for its answer.
  for (const answers of [{ 0: 'done' }, { [`known before ${name}`]: ['x'], [name]: 'done' }]) {
    const memory = memoryFrom({ answers }, { photos: [sent, waiting] });
    expect(partOf(memory, sent)).toMatchObject({ answer: 'done' });
    expect(partOf(memory, waiting)).toBeUndefined();
  }
});
