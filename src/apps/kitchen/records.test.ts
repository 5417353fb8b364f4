/*
 * Pins down the kitchen's pure helpers for amounts, dates, icons, budgets, shopping trips and
 * meals, mostly as tables of an input and its expected result. Many rows sit right at a limit or
 * on an input that is easy to misread, so changing a row changes a rule that users see. Records
 * are cast from the few fields that a test needs.
 */
import { expect, test } from 'vitest';
import {
  amountOrNotSet,
  euroText,
  formatEuro,
  parseNonNegativeNumber,
  parsePositiveNumber,
  parseTwoDecimals,
  parseWholeNumber,
  takenOf,
} from './amounts.ts';
import { dayAtNoonUtc, describeExpiry } from './days.ts';
import { findIngredientIcon } from './ingredientIcons/findIngredientIcon.ts';
import { formatMacroAmount, type Meal, mealsOfDay } from './meals/records.ts';
import { formatCookMinutes, recipeNotesText } from './recipes/records.ts';
import {
  budgetSummary,
  type ShoppingTrip,
  sortTrips,
  type TripItem,
  tripSummaryText,
} from './shopping/records.ts';
import { foodToUseSoon, type PreparedFood, type StockBatch } from './stock/records.ts';

/**
 * Handed to the helpers as an argument, so the results don't depend on the clock.
 */
const today = '2026-03-09';

// The rows mark the limits: the day itself and the next are urgent, 4 days left is "soon" and 5 is
// "fine". Day 30 is still counted, while day 31 switches to a date. `[^0]+` also proves that the
// year is left out, since 2026 contains a zero; a date in 2027 has to show it.
test.each([
  ['2026-03-06', 'expired', 'Expired 3 days ago'],
  ['2026-03-08', 'expired', 'Expired yesterday'],
  ['2026-03-09', 'urgent', 'Use today'],
  ['2026-03-10', 'urgent', 'Use by tomorrow'],
  ['2026-03-13', 'soon', '4 days left'],
  ['2026-03-14', 'fine', '5 days left'],
  ['2026-04-08', 'fine', '30 days left'],
  ['2026-04-09', 'fine', expect.stringMatching(/^Until [^0]+$/)],
  ['2027-01-22', 'fine', expect.stringMatching(/^Until .*2027/)],
])('food to use by %s is %s', (day, tone, label) => {
  expect(describeExpiry(dayAtNoonUtc(day), today)).toMatchObject({ tone, label });
});

// The columns are the positive, the non-negative and the whole number. A comma is a decimal sign
// for the first two, so "1,234" is 1.234, but the whole number reads it as 1234. The whole number
// also accepts text after the digits, as in "10 min", where the others give null.
test.each([
  ['1,5', 1.5, 1.5, 1],
  [' 2.5 ', 2.5, 2.5, 2],
  ['0', null, 0, 0],
  ['-1', null, null, null],
  ['1,234', 1.234, 1.234, 1234],
  ['1 200', null, null, 1200],
  ['4-6', null, null, 4],
  ['10 min', null, null, 10],
  [' ', null, null, null],
  ['abc', null, null, null],
])('"%s" typed as a number', (typed, positive, nonNegative, whole) => {
  expect(
    [parsePositiveNumber, parseNonNegativeNumber, parseWholeNumber].map((read) => read(typed)),
  ).toEqual([positive, nonNegative, whole]);
});

// "1,234" could mean either 1.234 or 1234, so three decimals are refused instead of guessed. The
// last four inputs all give null.
test('a price has at most two decimals, so that a thousand is never taken for one', () => {
  expect(['1,5', '12.50', '0', '1,234', '1.234', 'abc', ''].map(parseTwoDecimals)).toEqual([
    1.5,
    12.5,
    0,
    ...Array(4).fill(null),
  ]);
});

// People type what they see: 0.875 is displayed as 0.88, so entering 0.88 takes all of it. From
// 1/3, taking 0.33 would leave about 0.003, which would show as 0, so the whole third is taken.
// `toBe` demands the exact held value, not the typed one.
test.each([
  ['less than everything', 2, 1.5, 1.5],
  ['everything, as displayed', 0.875, 0.88, 0.875],
  ['nearly everything, with a rest displayed as 0', 1 / 3, 0.33, 1 / 3],
  ['more than displayed', 0.875, 0.89, null],
  ['a little of nothing', 0, 0.004, null],
])('using an amount: %s', (_what, held, wanted, taken) => {
  expect(takenOf(held, wanted)).toBe(taken);
});

test('the formats of amounts, euros, minutes and macros', () => {
  expect(amountOrNotSet({ amount: 0.125, unit: 'g' })).toBe('0.13 g');
  expect(amountOrNotSet({ amount: null, unit: 'g' })).toBe('Amount not set');
  expect(['1234.5', '', 'abc', null].map(formatEuro)).toEqual(['€1,234.50', '—', '—', '—']);
  // 1.005 is stored slightly below its decimal value, so a plain `toFixed(2)` would give "1.00"
  // here.
  expect([2.5, 1.005, 0].map(euroText)).toEqual(['2.50', '1.01', '0.00']);
  expect([0, 59, 75, 120].map(formatCookMinutes)).toEqual([null, '59 min', '1 h 15 min', '2 h']);
  expect([formatMacroAmount(1234.6, 'kcal'), formatMacroAmount(12.25, 'g')]).toEqual([
    '1235',
    '12.3',
  ]);
});

// 300 − 250.02 − 49.98 in binary fractions can leave a tiny remainder instead of 0, which could
// count as overspent. The second check is stricter than the display, and `toBe(0)` rejects −0 as
// well.
test('a budget that is used up to the cent is not exceeded', () => {
  const { left } = budgetSummary({ month: '', amount: '300', spent: '250.02', planned: '49.98' });
  expect(formatEuro(left)).toBe('€0.00');
  expect(left).toBe(0);
});

// The heading cuts the notes only where it fills a whole line, with either kind of line ending, so
// the same words inside a sentence stay. Notes with nothing before the heading become null.
test.each([
  ['Serve warm.\r\nOriginal ingredient lines:\r\n2 eggs', 'Serve warm.'],
  ['Original ingredient lines:\n2 eggs', null],
  ['See Original ingredient lines: below', 'See Original ingredient lines: below'],
  ['seed: 12', null],
])('the notes %j', (notes, shown) => expect(recipeNotesText(notes)).toBe(shown));

// Several rows hold more than one possible match: "Peanut butter" goes to nuts, "Water chestnuts"
// to water, and "Eggplant" must not be taken for eggs. For "Butter beans" the name outweighs the
// category. Greek names are matched too, also in capitals without accents.
test.each([
  ['Peanut butter', undefined, 'nuts'],
  ['Butter beans', 'legume', 'butter'],
  ['Eggplant', undefined, 'greens'],
  ['Water chestnuts', undefined, 'water'],
  ['2eggs', undefined, 'eggs'],
  ['ΝΤΟΜΑΤΕΣ', undefined, 'tomato'],
  ['Κιμάς', undefined, 'meat'],
  ['Μελιτζάνες', undefined, 'ingredient'],
  ['Blueberries', 'produce_fruit', 'fruit'],
  ['', 'canned', 'ingredient'],
])('the icon of "%s" (%s) is %s', (name, category, key) => {
  expect(findIngredientIcon(name, category).key).toBe(key);
});

const item = (
  status: TripItem['status'],
  planned_cost: string | null,
  actual_cost: string | null,
) => ({ status, planned_cost, actual_cost }) as TripItem;

// The sum of 0.10 and 0.20 has to read €0.30 despite binary fractions. During a trip the paid
// total uses actual costs, so the planned 1 of the item in the cart adds nothing. A skipped item
// isn't counted as bought.
test.each([
  ['planned', [item('pending', null, null)], '1 item'],
  [
    'planned',
    [item('pending', '0.10', null), item('pending', '0.20', null)],
    '2 items · €0.30 planned',
  ],
  [
    'in_progress',
    [item('purchased', null, '2'), item('skipped', null, null), item('in_cart', '1', null)],
    '2 of 3 done · €2.00 paid',
  ],
  ['completed', [item('purchased', '1', null), item('skipped', null, null)], '1 item bought'],
])('the summary of a trip that is %s', (status, items, text) => {
  expect(tripSummaryText({ status, items } as ShoppingTrip)).toBe(text);
});

// The dates work against the expected order on purpose: "now" was updated longest ago yet comes
// first by status, and "older" was updated after "newer" but was completed before it.
test('trips are sorted by status, then the most recent first', () => {
  const trips = [
    { id: 'older', status: 'completed', completed_at: '2026-03-01', updated_at: '2026-03-09' },
    { id: 'planned', status: 'planned', completed_at: null, updated_at: '2026-03-09' },
    { id: 'newer', status: 'completed', completed_at: '2026-03-02', updated_at: '2026-03-02' },
    { id: 'now', status: 'in_progress', completed_at: null, updated_at: '2026-01-01' },
  ] as ShoppingTrip[];
  expect(sortTrips(trips).map(({ id }) => id)).toEqual(['now', 'planned', 'newer', 'older']);
});

// A batch without a date is kept and goes last, whereas cooked food without one is dropped, as is
// finished food and "later", due four days after `today`. The batch "today" has only an estimated
// date, which serves in place of the missing `expires_at`.
test('food to use soon is sorted by date, with cooked food only if it is in stock and due', () => {
  const batches = [
    { id: 'undated', expires_at: null, estimated_expiry_at: null },
    { id: 'today', expires_at: null, estimated_expiry_at: dayAtNoonUtc('2026-03-09') },
  ] as StockBatch[];
  const foods = [
    { id: 'stew', status: 'active', expires_at: dayAtNoonUtc('2026-03-08') },
    { id: 'eaten', status: 'finished', expires_at: dayAtNoonUtc('2026-03-08') },
    { id: 'later', status: 'active', expires_at: dayAtNoonUtc('2026-03-13') },
    { id: 'frozen', status: 'active', expires_at: null },
  ] as PreparedFood[];
  expect(foodToUseSoon(batches, foods, 3, today).map(({ id }) => id)).toEqual([
    'stew',
    'today',
    'undated',
  ]);
});

test('the meals of a day are those eaten on it in local time, whatever their day on the server', () => {
  // Month 2 is March, as months count from 0. The time is set in local time and then stored in
  // UTC, so in many time zones the stored day differs from the local one at 23:30 or 0:30.
  const meal = (id: string, day: number, hour: number) =>
    ({ id, eaten_at: new Date(2026, 2, day, hour, 30).toISOString() }) as Meal;
  const [eve, early, late] = [meal('eve', 8, 23), meal('early', 9, 0), meal('late', 9, 23)];
  // "late" is in two of the lists but is expected once in each result. "eve" was eaten the evening
  // before, so it appears only among the nearby meals.
  expect(mealsOfDay('2026-03-09', [[eve, early], [late], [late]])).toEqual({
    meals: [early, late],
    nearbyMeals: [eve, early, late],
  });
});
