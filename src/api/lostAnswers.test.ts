/*
 * Checks that `sendOnce` creates one record per intended write, even when the answer to a request
 * is lost. Each test keeps a small server in local variables, whose write and query functions fail
 * on demand, and passes them to `sendOnce` through a fresh query cache. `madeIn` tells it which
 * query would show the new record and which entries to consider. What counts is the number of
 * stored records after a repeat, not only what the caller was told.
 */
import { expect, test } from 'vitest';
import { ApiError } from './ApiError.ts';
import { madeIn, saysAll, sendOnce } from './lostAnswers.ts';
import { createQueryCache } from './queryCache.ts';

interface Dose {
  uuid: string;
  name: string;
}

type Line = 'whole' | 'answer lost' | 'broken' | 'refused';

/** Records one more tablet over connections of these kinds, pressing again after each failure. */
async function takeTablet(lines: Line[]) {
  // This tablet has the same name as the one to be added, so a match by name alone would wrongly
  // pass for the new record.
  const stored: Dose[] = [{ uuid: '0', name: 'Ibuprofen' }];
  let line: Line = 'whole';
  const cache = createQueryCache();
  const query = {
    queryKey: ['doses', lines],
    // Fails on a bad line as well, so after a lost answer the list can't show at once whether the
    // record arrived. That is left to the next press.
    queryFn: async () => {
      // If one request fails, so does the next.
      if (line !== 'whole') throw new TypeError('Failed to fetch');
      return [...stored];
    },
  };
  await cache.fetchQuery(query);
  const doses = madeIn(query, (listed: Dose[], name: string) =>
    listed.filter((dose) => dose.name === name),
  );
  // The order matters: a broken or refused request throws before anything is stored, a lost answer
  // only afterwards. Ids follow the length of the list, so the first new tablet is '1'.
  const take = async (name: string) => {
    if (line === 'broken') throw new TypeError('Failed to fetch');
    if (line === 'refused') throw new ApiError('Refused', 422, null);
    const dose = { uuid: String(stored.length), name };
    stored.push(dose);
    if (line === 'answer lost') throw new TypeError('Failed to fetch');
    return dose;
  };
  const outcomes: string[] = [];
  for (const next of lines) {
    line = next;
    // A failure becomes a text too, so the loop goes on to the next press.
    const said = sendOnce(cache, take, doses, 'Ibuprofen').then(
      ({ uuid }) => `made ${uuid}`,
      () => 'failed',
    );
    outcomes.push(await said);
  }
  // Leaves out the tablet that was there from the start.
  return { outcomes, count: stored.length - 1 };
}

// In the third case the first press stores tablet 1 but fails, and the second can't find out. The
// third finds tablet 1 and returns it without sending, or it would say 'made 2'. The fourth is a
// new intention and makes tablet 2.
test.each<[lines: Line[], outcomes: string[], count: number]>([
  [['whole', 'whole'], ['made 1', 'made 2'], 2],
  [['answer lost', 'whole'], ['failed', 'made 1'], 1],
  [['answer lost', 'broken', 'whole', 'whole'], ['failed', 'failed', 'made 1', 'made 2'], 2],
  [['broken', 'whole'], ['failed', 'made 1'], 1],
  [['refused', 'whole'], ['failed', 'made 1'], 1],
])('over the connections %j a tablet is recorded once', async (lines, outcomes, count) => {
  expect(await takeTablet(lines)).toEqual({ outcomes, count });
});

test('the created record is found, even if another write restarts the queries of its screen', async () => {
  const cache = createQueryCache();
  const queryKey = ['doses'];
  const made = { uuid: '1', name: 'Ibuprofen' };
  cache.setQueryData(queryKey, []);
  // Cancels its own query while it is being fetched, as another write on the same screen would.
  // The record must still be found.
  const queryFn = async () => {
    await cache.cancelQueries({ queryKey });
    return [made];
  };
  const loseAnswer = () => Promise.reject(new TypeError('Failed to fetch'));
  const doses = madeIn({ queryKey, queryFn }, (listed: Dose[]) => listed);
  await expect(sendOnce(cache, loseAnswer, doses, 'Ibuprofen')).resolves.toBe(made);
});

test('a form sent again after a failure creates one record, even if the lost one is visible', async () => {
  const cache = createQueryCache();
  const queryKey = ['dishes'];
  const stored: Dose[] = [];
  let isBroken = true;
  const queryFn = async () => {
    if (isBroken) throw new TypeError('Failed to fetch');
    return [...stored];
  };
  const add = async ({ name }: { name: string }) => {
    stored.push({ uuid: String(stored.length), name });
    if (isBroken) throw new TypeError('Failed to fetch');
    return stored.at(-1);
  };
  cache.setQueryData(queryKey, []);
  const dishes = madeIn({ queryKey, queryFn }, (listed: Dose[]) => listed);
  const send = (form: object) => sendOnce(cache, add, dishes, { name: 'Soup' }, form);
  // The identity of this object marks a repeat: sending the same form again is one intention,
  // while the new `{}` at the end is another, although the values are equal.
  const form = {};
  await expect(send(form)).rejects.toThrow();
  isBroken = false;
  // The lost dish is now in the cache before the form is sent again, so comparing the list just
  // before and after the repeat would show nothing new.
  cache.setQueryData(queryKey, [...stored]);
  await send(form);
  expect(stored).toHaveLength(1);
  await send({});
  expect(stored).toHaveLength(2);
});

test('a record created by an earlier write is not taken for one that never arrived', async () => {
  const cache = createQueryCache();
  const queryKey = ['meals'];
  cache.setQueryData(queryKey, []);
  // Nothing observes the query, so this only marks the empty list as outdated without loading it.
  // A record missing from it may therefore stem from an earlier write, and the failure has to be
  // reported.
  await cache.invalidateQueries({ queryKey });
  const queryFn = async () => [{ uuid: '1', name: 'Soup' }];
  const meals = madeIn({ queryKey, queryFn }, (listed: Dose[]) => listed);
  const neverArrives = () => Promise.reject(new TypeError('Failed to fetch'));
  await expect(sendOnce(cache, neverArrives, meals, 'Soup')).rejects.toThrow();
});

test('a button that sends no values sends its own request after a similar one has failed', async () => {
  const cache = createQueryCache();
  const stock = { butter: 1, milk: 1 };
  let isBroken = true;
  const queryFn = async () => {
    if (isBroken) throw new TypeError('Failed to fetch');
    return { ...stock };
  };
  cache.setQueryData(['stock'], { ...stock });
  // The entry changes with the stock, from `butter 1` to `butter 0`. After butter has failed,
  // `milk 1` is an entry that the first press never saw, but it must not pass for proof that milk
  // was thrown away.
  const throwAway = (food: keyof typeof stock) =>
    sendOnce(
      cache,
      async () => {
        if (isBroken) throw new TypeError('Failed to fetch');
        stock[food] = 0;
      },
      madeIn({ queryKey: ['stock'], queryFn }, (held): unknown[] => [
        { id: `${food} ${held[food]}` },
      ]),
      undefined,
      {},
    );
  await expect(throwAway('butter')).rejects.toThrow();
  isBroken = false;
  await throwAway('milk');
  expect(stock).toEqual({ butter: 1, milk: 0 });
});

// Spaces at the end are ignored in lists too, so 'legs ' matches 'legs', while 'arms' does not.
// The `uuid` was not sent and plays no part.
test('a record is recognised by the values sent, even if a phone added a space after the name', () => {
  const made = { uuid: '1', name: 'Sofa lift', tags: ['legs'], notes: null };
  expect(saysAll(made, { name: 'Sofa lift ', tags: ['legs '], notes: null })).toBe(true);
  expect(saysAll(made, { name: 'Sofa lift', tags: ['arms'] })).toBe(false);
});
