/*
 * Checks the rules of the shopping app that work without a screen: guessing and adding things,
 * prices and labels, month figures, comparing options, the price chart, and the drafts of things
 * and purchases. Small builders make the records, and each test overrides just the fields that
 * matter to it. Dates lie in 2020, so labels that add the year for older readings do so here.
 */
import { expect, test } from 'vitest';
import { fieldsOfOption, purchaseBody, startPurchase } from './buying/purchaseDraft.ts';
import { guessThingKind, newThing } from './list/adding.ts';
import { monthFigures } from './month/monthFigures.ts';
import { compareRows, sortOptions } from './options/comparing.ts';
import { preferenceSourceLabel, type ShoppingPreference } from './preferences/records.ts';
import {
  formatPrice,
  formatPriceEach,
  formatPriceWhole,
  priceSourceLabel,
  thingPriceToShow,
  thingSummaryLine,
} from './prices.ts';
import {
  type ShoppingMonth,
  type ShoppingOption,
  type ShoppingPurchase,
  type ShoppingThing,
  withAllLists,
} from './records.ts';
import { priceChart } from './thing/priceChart.ts';
import { draftOfThing, fieldsOf } from './thing/thingDraft.ts';

const price = (amount: number | string, currency = 'EUR') => ({ amount: String(amount), currency });
/**
 * By default an option has all that hasFullPrice asks for, at €20, and no lines. Its name equals
 * its uuid. The cast allows fields to be missing, so a test must supply any others that its code
 * reads.
 */
const option = (uuid: string, rest: Partial<ShoppingOption> = {}) =>
  ({
    uuid,
    name: uuid,
    state: 'found',
    picked: false,
    price: price(20),
    price_read_at: '2020-02-03T12:00:00Z',
    price_source: 'page',
    shop: 'Quay',
    lines: [],
    ...rest,
  }) as ShoppingOption;
/**
 * Passes through withAllLists, so lists that a test leaves out are empty instead of undefined.
 */
const thing = (rest: Partial<ShoppingThing> = {}) =>
  withAllLists({
    title: 'Socks',
    kind: 'need',
    stage: 'looking',
    options: [],
    ...rest,
  } as ShoppingThing);
const size = { label: 'Size', value: '41', origin: 'you' };
const hasSize = (words: string, state = 'fits') => [{ label: 'Size', words, state }];
const pairs = { minimum: 2, maximum: 3, unit: 'pairs' };

// A number alone doesn't decide it: "size 10 boots" is a need, but "Sorrel 8" is an item.
test.each([
  ['size 10 boots', 'need'],
  ['boots size 10', 'need'],
  ['2 pairs of socks', 'need'],
  ['rope 20 metres', 'need'],
  ['Sorrel 8', 'item'],
  ['q45 headphones', 'item'],
  ['a myLamp', 'item'],
  ['https://quay.example/a', 'item'],
])('the guessed kind of "%s" is %s', (text, kind) => {
  expect(guessThingKind(text)).toBe(kind);
});

test('a link gets its host as its name, and only links may be long', () => {
  const link = `https://quay.example/${'a'.repeat(300)}`;
  expect(newThing(link, 'item')).toEqual({
    title: 'quay.example',
    kind: 'item',
    initial_option: { name: 'quay.example', shop: 'quay.example', link },
  });
  // 256 characters of plain text are refused, while the link above is longer than 300 and
  // accepted.
  expect(newThing('a'.repeat(256), 'need')).toBeUndefined();
  // Text that isn't a web link still becomes a thing, but its option has a name only. toEqual
  // ignores properties that are undefined.
  expect(newThing('javascript:x', 'item')?.initial_option).toEqual({ name: 'javascript:x' });
});

test('prices and where they come from', () => {
  // The third rounds 12.50 up to 13. The fourth divides 250 cents by 6 and rounds 41.67 to 42. The
  // last has no known currency and falls back to amount and code.
  expect([
    formatPrice({ amount: '12' }),
    formatPrice(price(1234.5)),
    formatPriceWhole(price(12.5)),
    formatPriceEach(price(2.5), 6),
    formatPrice(price(3, 'coins')),
  ]).toEqual(['€12', '€1,234.50', '€13', '€0.42', '3 coins']);
  expect(priceSourceLabel(option('a', { shop_count: 1 }))).toBe('Quay · 1 shops · read 3 Feb 2020');
  expect(priceSourceLabel(option('a', { price_source: 'typed' }))).toContain('You typed it 3 Feb');
  expect(priceSourceLabel(option('a', { shop: null }))).toBe('No prices yet');
});

// In order: a picked price beats the maximum of €40; a ruled out pick gives way to that maximum;
// without either, the cheapest wins; two currencies give nothing. In the last case, option a
// doesn't mention the size and b doesn't meet it, so neither price counts.
test.each<[Partial<ShoppingThing>, object | undefined]>([
  [{ options: [option('a')], picked_option: 'a', amount: price(40) }, { value: '€20' }],
  [
    { options: [option('a', { state: 'ruled_out' })], picked_option: 'a', amount: price(40) },
    { value: '€40', note: 'up to' },
  ],
  [{ options: [option('a'), option('b', { price: price(9) })] }, { value: '€9', note: 'from' }],
  [{ options: [option('a'), option('b', { price: price(9, 'GBP') })] }, undefined],
  [
    { lines: [size], options: [option('a'), option('b', { lines: hasSize('44', 'not_met') })] },
    undefined,
  ],
])('the price shown for a thing, case %#', (given, shown) => {
  expect(thingPriceToShow(thing(given))).toEqual(shown);
});

// The size of 41 is left out where a quantity and an amount are known, and for an exact item. A
// bought thing shows it in place of "2 or 3 pairs".
test.each<[Partial<ShoppingThing>, string]>([
  [{ quantity: pairs, amount: price(40) }, 'Any that fits · 2 or 3 pairs · up to €40'],
  [{}, 'Any that fits · 41'],
  [{ kind: 'item' }, 'Exactly this'],
  [{ stage: 'bought', quantity: pairs }, 'Any that fits · 41'],
])('the summary line, case %#', (given, line) => {
  expect(thingSummaryLine(thing({ lines: [size], ...given }))).toBe(line);
});

// Amounts go in as euros and come out as cents, followed by a percentage. With 80 bought and 40
// planned of 100, only 2000 cents of the plan still fit, 2000 are too much, nothing is left, and
// the percentage is -20.
test.each([
  [60, 30, [6000, 3000, 0, 1000, 10]],
  [80, 40, [8000, 2000, 2000, 0, -20]],
  [120, 10, [12000, 0, 3000, 0, -30]],
  [33.4, 33.4, [3340, 3340, 0, 3320, 34]],
])('of 100, %d bought and %d planned', (bought, planned, figures) => {
  // left is 0 in every case, yet the first expects 1000 cents to remain: the figures have to be
  // worked out, not copied from it.
  const month = { amount: price(100), bought: price(bought), planned: price(planned), left: 0 };
  // Object.values makes the order of the returned fields part of the test.
  expect(Object.values(monthFigures(month as ShoppingMonth))).toEqual(figures);
});

test('options are sorted by what a reply asks for, and compared where they differ', () => {
  const out = { state: 'ruled_out' };
  const options = [option('a'), option('b'), option('c'), option('d', out), option('e', out)];
  // The reply names a, b and d, with b as its favourite, so b comes before a. The ruled out d is
  // kept apart from e, which the reply doesn't name. Option c is neither named nor ruled out and
  // is in none of the parts.
  const sorted = Object.values(sortOptions(thing({ options }), ['a', 'b', 'd'], 'b'));
  expect(sorted.map((part) => part.map(({ uuid }) => uuid).join(''))).toEqual(['ba', 'd', 'e']);

  const right = option('a', { lines: hasSize('41') });
  // Options that agree give no row, as there is nothing to compare.
  expect(compareRows(thing({ lines: [size] }), [right, right])).toEqual([]);
  // Option c has no line for the size, which makes the row appear. The two equal cells are marked
  // as shared.
  expect(compareRows(thing({ lines: [size] }), [right, right, option('c')])[0]?.cells).toEqual([
    { text: '41', isShared: true },
    { text: '41', isShared: true },
    { text: 'Not known', isShared: false },
  ]);
});

test('the price chart has a step for each reading, in a single currency', () => {
  const reading = (day: number, currency = 'EUR') => ({
    price: price(20, currency),
    read_at: `2020-02-0${day}T12:00:00Z`,
    shop: 'Quay',
    source: 'page',
  });
  // The readings are given newest first, with one in pounds between them. The label lists them
  // oldest first and leaves out the one in pounds, as the option is priced in euros.
  const priced = option('a', { price_readings: [reading(5), reading(4, 'GBP'), reading(3)] });
  expect(priceChart(thing({ your_price: price(5, 'GBP') }), priced)).toMatchObject({
    path: 'M0 40H100V40',
    markAt: undefined,
    label: 'Price over time: €20, 3 Feb, Quay, page; €20, 5 Feb, Quay, page; your price £5',
  });
  // With your price in euros too, markAt has a number. In pounds it was undefined, although the
  // label still named the price.
  expect(priceChart(thing({ your_price: price(10) }), priced)).toMatchObject({
    newestAt: 21.25,
    markAt: 58.75,
  });
});

test('an edit contains the typed values, and is undefined while they are invalid', () => {
  const start = draftOfThing(thing({ lines: [size], amount: price('40.00', 'GBP') }));
  // Lays the typed values over the draft of an existing thing, as the form would.
  const fields = (typed: object) => fieldsOf({ ...start, ...typed });
  // A maximum without a minimum doesn't make a quantity.
  expect(fields({ title: ' Wool ', maximum: '4' })).toMatchObject({
    title: 'Wool',
    quantity: null,
  });
  // The retyped amount keeps the pounds of the thing. A minimum alone also serves as the maximum,
  // and blank lines among the dislikes are dropped.
  expect(fields({ amount: '2,5', minimum: '2', notLike: ' a \n\nb' })).toMatchObject({
    amount: price(2.5, 'GBP'),
    quantity: { minimum: 2, maximum: 2, unit: '' },
    not_like: ['a', 'b'],
  });
  // An emptied amount is valid and means none, unlike a malformed one. A line with a blank value
  // is removed.
  expect(fields({ amount: '', lines: [{ key: 0, line: { ...size, value: ' ' } }] })).toMatchObject({
    amount: null,
    lines: [],
  });
  // One wrong field is enough to make the whole edit undefined, so no part of it can be saved.
  for (const wrong of [
    { title: ' ' },
    { amount: '12.345' },
    { amount: '-1' },
    { minimum: '1.5' },
    { minimum: '3', maximum: '2' },
  ]) {
    expect(fields(wrong)).toBeUndefined();
  }
});

test('a new purchase has the currency of its option, and an edited one keeps its values', () => {
  const socks = thing({ options: [option('a')], picked_option: 'a', quantity: pairs });
  const inPounds = fieldsOfOption(option('b', { price: price(50, 'GBP') }));
  // The quantity starts at the minimum of "2 or 3 pairs". The fields of the chosen option are laid
  // over the start, so its £50 replaces the price of option a.
  expect(purchaseBody({ ...startPurchase(socks), ...inPounds })).toMatchObject({
    quantity: 2,
    paid: price(50, 'GBP'),
  });
  expect(purchaseBody({ ...startPurchase(socks), ...fieldsOfOption() })).toBeUndefined();
  const other = { what: 'Slippers', option_id: null, paid: null } as ShoppingPurchase;
  // An edited purchase without a quantity counts as 1 and doesn't take the 2 from the thing. Its
  // missing option and price stay null.
  expect(purchaseBody(startPurchase(socks, other))).toMatchObject({ ...other, quantity: 1 });
});

test.each([
  ['bought', null, 'bought 3 Feb'],
  ['chat', null, 'Chat, 3 Feb'],
  ['chat', 'Snug', '“Snug” · chat, 3 Feb'],
  ['you', null, ''],
])('a preference from %s with the words %s', (source, words, label) => {
  // Without a source_date, the day comes from created_at. One minute before midnight still has to
  // read 3 Feb.
  const preference = { source, words, created_at: '2020-02-03T23:59:00Z' } as ShoppingPreference;
  expect(preferenceSourceLabel(preference)).toBe(label);
});
