import { expect, test } from 'vitest';
import { fromEarlierVersion } from './earlierSaves.ts';
import { type Memory, partOf } from './senders.ts';

test('what an earlier version remembered of a save is known by its new name', () => {
  const memory: Memory = { tried: { data: {} }, known: ['a'] } as object;
  fromEarlierVersion({ by: '', about: '', sent: {} }, memory);
  expect(memory).toEqual({ unanswered: { data: {} }, knownIds: ['a'], parts: [] });
});

test('what an earlier version has sent of several files is not sent again', () => {
  const [sent, waiting] = ['a', 'b'].map((name) => new File([name], name, { lastModified: 1 }));
  const call = { by: '', about: '', sent: { photos: [sent, waiting] }, sets: true as never };
  const name = JSON.stringify({ name: 'a', size: 1, lastModified: 1 });
  for (const answers of [{ 0: 'done' }, { [`known before ${name}`]: ['x'], [name]: 'done' }]) {
    const memory: Memory = { answers } as object;
    fromEarlierVersion(call, memory);
    expect(partOf(memory, sent)).toMatchObject({ answer: 'done' });
    expect(partOf(memory, waiting)).toBeUndefined();
  }
  expect(call.sets).toBeUndefined();
});
