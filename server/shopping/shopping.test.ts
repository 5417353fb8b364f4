/*
 * Sends requests to the shopping routes through the app's own request functions and checks the
 * things, expenses and months that come back. A clock that the tests move replaces the real time,
 * since questions and months depend on it. Before each test the clock is set, the server is
 * connected to it and a user signs in. The tests then change the sample thing with number 1, and
 * later steps build on what earlier ones saved.
 */
import { beforeEach, expect, test } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData } from '#/api/appData.ts';
import type { ShoppingMonth, ShoppingThing } from '#/apps/shopping/records.ts';
import type { WalletTransaction } from '#/apps/wallet/records.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { testClock } from '../testClock.ts';
import { sampleThingId } from './sample.ts';

const base = '/api/v1/wallet/shopping';
const lamp = `/${sampleThingId(1)}`;
const read = (path: string) => readData<ShoppingThing>(base + path);
const write = (method: 'POST' | 'PUT', path: string, data?: object) =>
  requestData<ShoppingThing>({ url: base + path, method, data });
const month = (first: string) =>
  readData<ShoppingMonth>(`${base}/month`, undefined, { month: first });
const euros = (amount: string) => ({ amount, currency: 'EUR' });
/**
 * Tests spread this and override single fields. It names no option, so the purchase marks none of
 * them as bought.
 */
const purchase = {
  what: 'Lamp',
  option_id: null,
  paid: euros('10'),
  shop: '',
  on: '2026-03-09',
  account_id: 1,
};

let clock: ReturnType<typeof testClock>;
// The clock has to exist before the server is given its now function. Returning the promise makes
// Vitest wait for the sign-in before the test starts.
beforeEach(() => {
  clock = testClock('2026-03-09T10:30:00Z');
  connectToTestServer({ now: clock.now });
  return signIn();
});

test('a selected option leads to a question after three days, an untouched thing after thirty', async () => {
  const questionAfter = async (days: number) => {
    clock.pass(days * 86_400);
    // The expiry of an access token is counted from the moment of signing in, so a jump of days is
    // followed by a new sign-in.
    await signIn();
    return (await read(lamp)).waiting_question;
  };
  const option = `${lamp}/options/${(await read(lamp)).options[0]?.uuid}`;
  expect(await write('POST', `${option}/pick`)).toMatchObject({ stage: 'ready' });
  // The calls run in order and their days add up: nothing after 2 days, the question after 2 + 1 =
  // 3.
  expect([await questionAfter(2), await questionAfter(1)]).toEqual([null, 'bought']);
  // This answer keeps the stage and its start, but the wait is counted from the answer, so another
  // three days have to pass.
  await write('POST', `${lamp}/question`, { answer: 'not_yet' });
  expect([await questionAfter(2), await questionAfter(1)]).toEqual([null, 'bought']);
  expect(await write('PUT', `${option}/rule-out`, { reason: null })).toMatchObject({
    stage: 'looking',
    picked_option: null,
  });
  await expect(write('POST', `${option}/pick`)).rejects.toMatchObject({ status: 409 });
  // The thirty days run from the ruling out. The refused pick above threw before it saved
  // anything, so it didn't restart them.
  expect([await questionAfter(29), await questionAfter(1)]).toEqual([null, 'still']);
});

test('a purchase and its expense follow each other', async () => {
  const expenses = async () =>
    (await readData<WalletTransaction[]>('/api/v1/wallet/transactions'))
      .filter(({ shopping_thing_id }) => shopping_thing_id === sampleThingId(1))
      .map(({ amount }) => amount.amount);
  const [bought] = (await write('POST', `${lamp}/purchases`, purchase)).purchases;
  // Sends the whole purchase each time, so a change lasts for one call: an empty one goes back to
  // 10 euros without a note.
  const change = (changes: object) =>
    write('PUT', `${lamp}/purchases/${bought?.uuid}`, { ...purchase, ...changes });
  expect(await expenses()).toEqual(['10']);
  await change({ paid: euros('12.50') });
  expect(await expenses()).toEqual(['12.50']);
  // The month and the expenses are in euros here, so a purchase in pounds loses its expense.
  await change({ paid: { amount: '12.50', currency: 'GBP' } });
  expect(await expenses()).toEqual([]);

  // Back in euros, the purchase gets an expense again, and its id is needed for deleting it in
  // Wallet.
  const [again] = (await change({})).purchases;
  await apiRequest({ url: `/api/v1/wallet/transactions/${again?.expense_id}`, method: 'DELETE' });
  // An expense that was deleted in Wallet stays deleted when the purchase is edited later.
  expect((await change({ note: 'Bright' })).purchases).toMatchObject([{ expense_id: null }]);
  expect(await expenses()).toEqual([]);
});

test('a month sums one currency, plans only now, and its amount carries over', async () => {
  await write('POST', `${lamp}/purchases`, {
    ...purchase,
    paid: { amount: '82', currency: 'GBP' },
  });
  await write('POST', '/month', { month: '2026-03-01', amount: euros('200') });
  // The 82 pounds are left out of the sum, and 200 - 57.85 - 107.40 = 34.75.
  expect(await month('2026-03-01')).toMatchObject({
    bought: euros('57.85'),
    planned: euros('107.40'),
    left: 34.75,
  });
  expect(await month('2026-02-01')).toMatchObject({ amount: euros('250'), things: [] });
  // July has no amount of its own and takes the one set for March, while February above keeps its
  // 250. In 2020 there is no earlier amount to take.
  expect(await month('2026-07-01')).toMatchObject({ amount: euros('200') });
  expect(await month('2020-01-01')).toMatchObject({ amount: null, left: null });

  // In time zones east of the server, April has started.
  clock.pass(22 * 86_400);
  await signIn();
  // It is now 31 March, 10:30 UTC, which is already 00:30 on 1 April at UTC+14, so April has to
  // show the plans too.
  expect(await month('2026-04-01')).toMatchObject({ planned: euros('107.40') });
});

test('rejects values that no screen could show', async () => {
  for (const refused of [
    () => month('soon'),
    () => write('PUT', `${lamp}/stage`, { stage: 'bought' }),
    () => write('POST', `${lamp}/options`, { name: 'x', link: 'javascript:alert(1)' }),
    () => write('POST', `${lamp}/purchases`, { ...purchase, quantity: 1.5 }),
    () => write('POST', `${lamp}/purchases`, { ...purchase, option_id: 'other' }),
  ]) {
    // The requests are wrapped in functions so that each one starts only when its rejection is
    // awaited.
    await expect(refused()).rejects.toMatchObject({ status: 422 });
  }
});
