/*
 * Tests `drawingOf` as a plain function, without React or a query cache. `drawing` wraps each call
 * in the few fields of a save that are read: its number and its facts. The functions it returns
 * are then given records or lists as if they had been read from the server. Where nothing applies,
 * `toBe` asks for the very same object, not an equal copy.
 */
import { expect, test } from 'vitest';
import { change, create, recordSender, remove } from './calls.ts';
import { type Edit, editTo } from './merging.ts';
import type { Save } from './saves.ts';
import { type Call, drawnAs, listedIn, type Memory } from './senders.ts';
import { type Addition, drawingOf, newLast } from './useOnTheirWay.ts';

const list = '/api/v1/food';
const egg = { id: '1', name: 'Egg', left: 6 };

/** Draws these calls while they are on their way. */
const drawing = (...calls: [call: Call, memory?: Memory, hasWaited?: boolean][]) =>
  drawingOf(
    calls.map(([call, memory = {}, hasWaited = false], place) => ({
      save: {
        // As the library counts them.
        mutationId: place + 1,
        meta: { save: { id: String(place), call, memory } },
      } as unknown as Save,
      hasWaited,
    })),
  );

test('a record is drawn with all changes that are on their way, in their order', () => {
  const url = `${list}/1`;
  const changed = (to: Partial<typeof egg>) => change({ url, method: 'PATCH', ...editTo(egg, to) });
  const other = change({ url: `${list}/2`, method: 'PATCH', ...editTo(egg, { left: 0 }) });
  const { changed: draw } = drawing(
    [changed({ name: 'Eggs' })],
    [changed({ left: 5 })],
    [drawnAs(create({ url: `${url}/eat`, data: { count: 1 } }), url, { left: 4 })],
    [other],
  );
  // `left` goes from 6 to 5 to 4 in the order of the calls, and the new name survives the later
  // ones. The change to record 2 has another path.
  expect(draw(egg, url)).toEqual({ id: '1', name: 'Eggs', left: 4 });
  expect(draw(egg, `${list}/3`)).toBe(egg);

  // What an edit leaves out is removed.
  const edit = recordSender<Edit<object> & { url: string }, object>('food', ({ url }) => ({
    read: async () => egg,
    put: (data) => ({ url, method: 'PUT', data }),
  }));
  const left = drawing([edit({ url, from: egg, to: { id: '1', name: 'Egg' } })]).changed(egg, url);
  expect(left?.left).toBeUndefined();
});

test('a record is drawn wherever it stands, unless its id is a number', () => {
  const url = `${list}/egg`;
  const food = { ...egg, id: 'egg' };
  const left = { ...food, left: 5 };
  const changing = (one: string) =>
    change({ url: one, method: 'PATCH', ...editTo(egg, { left: 5 }) });
  const { everywhere } = drawing([changing(url)]);
  const shelves = [{ id: 's', food: [food], first: food }, { id: 1 }];
  // The record is found by the last part of its path, 'egg', both in an array and as a plain
  // field.
  expect(everywhere(shelves)).toEqual([{ id: 's', food: [left], first: left }, { id: 1 }]);
  // Having waited, the deletion counts as a change to null, which takes the record out of its
  // array.
  expect(drawing([remove(url), {}, true]).everywhere(shelves)[0]).toMatchObject({ food: [] });
  const numbered = [{ id: 1, left: 6 }];
  // If all changed ids are digits, the data is returned without a search, so even a matching
  // record keeps its 6.
  expect(drawing([changing(`${list}/1`)]).everywhere(numbered)).toBe(numbered);

  const bought = { ...food, price: { amount: '2.00', currency: 'EUR' } };
  const edit = { from: { price: '2.00', left: 6 }, to: { price: '3.00', left: 5 } };
  const sentPlain = drawing([change({ url, method: 'PATCH', ...edit })]);
  // The price that was read is an object and the sent one plain text, so the read one stays, with
  // its currency.
  expect(sentPlain.everywhere([bought])).toEqual([{ ...bought, left: 5 }]);
});

test('a deleted record is gone once its question is: when that waits for the network', () => {
  const url = `${list}/1`;
  expect(drawing([remove(url)]).changed(egg, url)).toBe(egg);
  expect(drawing([remove(url)]).isRemoved(url)).toBe(true);
  expect(drawing([remove(url), {}, true]).changed(egg, url)).toBeUndefined();
});

test('a new record is drawn until the list has it, whether its answer came, is late or was lost', () => {
  const adding = listedIn({ queryKey: ['food'] }, create({ url: list, data: { name: 'Egg' } }));
  // Egg 1 is in each of these lists and has the name that was sent, but its id is in `knownIds`,
  // so it isn't taken for the new one.
  const added = (memory: Memory, ...listed: object[]) =>
    drawing([adding, { knownIds: ['1'], ...memory }])
      .added(list, [egg, ...listed])
      .map(({ values }) => values);
  const newEgg = { ...egg, id: '2' };
  expect(added({})).toEqual([{ name: 'Egg' }]);
  expect(added({ unanswered: adding.sent })).toEqual([{ name: 'Egg' }]);
  expect(added({ unanswered: adding.sent }, newEgg)).toEqual([]);
  expect(added({ newIds: ['2'] }, newEgg)).toEqual([]);
  // The answer had no id.
  expect(added({ lastSent: adding.sent, newIds: [] }, newEgg)).toEqual([]);
  // Its form was changed since, and sent once more.
  expect(added({ knownIds: ['1', '2'], newIds: ['2'] }, newEgg)).toEqual([]);
  // Another one with the same values.
  expect(added({ newIds: ['3'] }, newEgg)).toEqual([{ name: 'Egg' }]);
});

test('a list has what is new where the server will have it, and is the same one while nothing is', () => {
  const all = [egg];
  const adding = listedIn({ queryKey: ['food'] }, create({ url: list, data: { name: 'Milk' } }));
  const made = ({ id, values }: Addition<typeof egg>) => ({ ...values, id });
  const more = listedIn({ queryKey: ['food'] }, create({ url: list, data: { name: 'Tea' } }));
  const names = (inOrder?: typeof newLast) =>
    drawing([adding, { knownIds: ['1'] }], [more, { knownIds: ['1'] }])
      .list(all, { at: list, made, ...(inOrder && { inOrder }) })
      .map(({ name }) => name);
  // By default the additions are reversed, so that the later one, Tea, comes first.
  expect(names()).toEqual(['Tea', 'Milk', 'Egg']);
  expect(names(newLast)).toEqual(['Egg', 'Milk', 'Tea']);
  expect(drawing([adding]).list(all, { at: '/api/v1/drinks', inOrder: newLast })).toBe(all);
});

test('of several that are sent one after the other, those that have arrived are as answered', () => {
  const names = ['Milk', 'Tea'];
  const adding = listedIn({ queryKey: ['food'] }, create({ url: list, data: { names } }));
  const parts = [{ of: 'Milk', answer: { id: '2' } }];
  // There is no answer for Tea, and `Object(undefined)` is empty, so its id stays 'new'; Milk's
  // answer replaces that with '2'.
  const made = ({ values, answerTo }: Addition<{ names: string[] }>) =>
    values.names.map((name) => ({ ...egg, name, id: 'new', ...Object(answerTo(name)) }));
  const drawn = drawing([adding, { parts }]).list([egg], { at: list, made, inOrder: newLast });
  expect(drawn.map(({ id, name }) => [id, name])).toEqual([
    ['1', 'Egg'],
    ['2', 'Milk'],
    ['new', 'Tea'],
  ]);
});

test('what was saved stands once, with its id, in a list that was read before', () => {
  const call = listedIn({ queryKey: ['food'] }, create({ url: list, data: { name: 'Milk' } }));
  const facts = { id: 'saved', call, memory: { knownIds: ['1'], newIds: ['2'] } };
  const save = { mutationId: 1, meta: { save: facts } } as unknown as Save;
  // The second argument marks the save as done: the addition takes its id from `newIds`, '2', and
  // not 'new-1'.
  const onTheirWay = drawingOf([{ save, hasWaited: true }], true);
  const made = ({ id, values }: Addition<typeof egg>) => ({ ...values, id });
  const drawn = onTheirWay.list([egg], { at: list, made, inOrder: newLast });
  expect(drawn).toEqual([egg, { id: '2', name: 'Milk' }]);
  // Id 2 is listed now, so a second drawing finds nothing new and returns the same array.
  expect(onTheirWay.list(drawn, { at: list, made })).toBe(drawn);
});
