/*
 * Checks the wallet's pure functions: which amounts are accepted, where changed rows go in the
 * list, the monthly sums and the turning of a draft into an entry. The four accounts below are
 * shared, and the tests lean on their ids, currencies and kinds. The expected times hold only
 * where local time is one hour ahead of UTC in March.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  atTheirDays,
  isValidWalletAmount,
  summariseWallet,
  type WalletAccount,
  type WalletTransaction,
} from './records.ts';
import { entryOfDraft, type TransactionDraft } from './transactionDraft.ts';

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-03-09T10:30:00+01:00') }));
afterEach(() => vi.useRealTimers());

/**
 * The cast lets an account carry just the fields that these tests read, so one without a name or
 * icon is enough.
 */
const account = (id: number, currency: string, balance: string, kind: WalletAccount['kind']) =>
  ({ id, kind, balance: { amount: balance, currency_code: currency } }) as WalletAccount;
const everyday = account(1, 'EUR', '90.10', 'spending');
const pounds = account(2, 'GBP', '5.00', 'spending');
const savings = account(3, 'EUR', '250.00', 'savings');
const cash = account(4, 'EUR', '0.20', 'spending');
const accounts = [everyday, pounds, savings, cash];

it('accepts the same amounts as the server', () => {
  const taken = ['0.01', '7', '12.5', '999999999999.99'];
  // The last but one is exactly a trillion, the first value past the upper limit; '5.' and '.5'
  // fail because digits must stand on both sides of a point.
  const refused = ['0', '0.00', '-5', '5.', '.5', '1,50', '5.123', ' 5', '1000000000000', ''];
  expect([...taken, ...refused].filter(isValidWalletAmount)).toEqual(taken);
});

it('leaves the list in its order, and puts what comes to a day before the others of that day', () => {
  const on = (id: string, day: number) =>
    ({ id, timestamp: `2026-03-0${day}T11:00:00.000Z` }) as WalletTransaction;
  const read = [on('a', 4), on('b', 6), on('c', 5), on('d', 5)];
  const left = [on('new 2', 5), on('new 1', 5), on('a', 6), on('b', 6), on('c', 5), on('d', 5)];
  // Only b, c and d still have the time that was read. The rest are inserted from last to first: a
  // goes before b, 'new 1' before c, 'new 2' before 'new 1', and 'new 3' finds no row of its day
  // and goes to the front. Going backwards is what keeps 'new 2' ahead of 'new 1'.
  const order = atTheirDays([on('new 3', 7), ...left], read).map(({ id }) => id);
  expect(order).toEqual(['new 3', 'a', 'b', 'new 2', 'new 1', 'c', 'd']);
});

it('sums up each currency: its balance, and the income and expenses of this month', () => {
  const moved = (kind: string, amount: string, timestamp: string, currency_code = 'EUR') =>
    ({ kind, amount: { amount, currency_code }, timestamp }) as WalletTransaction;
  const transactions = [
    moved('income', '1200.00', '2026-03-01T11:00:00.000Z'),
    // Still February in UTC, but already March in this timezone.
    moved('expense', '86.40', '2026-02-28T23:30:00Z'),
    moved('expense', '3.00', '2026-02-28T11:00:00.000Z'),
    moved('transfer', '50.00', '2026-03-02T11:00:00.000Z'),
    moved('expense', '4.00', '2026-03-02T11:00:00.000Z', 'USD'),
  ];
  // EUR has 90.10 + 0.20 to spend, and the savings account counts only as set aside. The 3.00
  // falls in February and the transfer is neither income nor expense. USD gets no summary because
  // no account holds it.
  expect(summariseWallet(accounts, transactions, '2026-03-09')).toEqual([
    { currency: 'EUR', available: 90.3, setAside: 250, monthIn: 1200, monthOut: 86.4 },
    { currency: 'GBP', available: 5, setAside: 0, monthIn: 0, monthOut: 0 },
  ]);
  expect(summariseWallet([], transactions, '2026-03-09')).toEqual([]);
});

describe('a typed transaction', () => {
  const draft: TransactionDraft = {
    kind: 'expense',
    accountId: '1',
    destinationId: '3',
    categoryId: '8',
    amount: '12.5',
    description: ' Lunch ',
    day: '2026-03-09',
  };

  it('is recorded at noon local time, with only the fields of its kind', () => {
    // Noon at one hour ahead of UTC is 11:00Z. The draft names both a category and a destination,
    // so each kind has to drop the one that isn't its own.
    const shared = {
      account_id: 1,
      amount: '12.5',
      description: 'Lunch',
      timestamp: '2026-03-09T11:00:00.000Z',
    };
    const expense = { ...shared, kind: 'expense', category_id: 8 };
    expect(entryOfDraft(draft, accounts)).toEqual(expense);
    expect(entryOfDraft({ ...draft, amount: '12,5' }, accounts)).toEqual(expense);
    expect(entryOfDraft({ ...draft, kind: 'transfer' }, accounts)).toEqual({
      ...shared,
      kind: 'transfer',
      destination_id: 3,
    });
  });

  // Each case changes the valid draft in one respect. '1,234' becomes '1.234', which has too many
  // decimals, so it is refused rather than sent as a little over one.
  it.each<[string, Partial<TransactionDraft>]>([
    ['a comma between thousands', { amount: '1,234' }],
    ['a comma besides a point', { amount: '1,234.50' }],
    ['only blanks as description', { description: '  ' }],
    ['an account that is gone', { accountId: '9' }],
    ['no day', { day: '' }],
    ['a day that does not exist', { day: '2026-02-30' }],
    ['a transfer into another currency', { kind: 'transfer', destinationId: '2' }],
    ['a transfer into the same account', { kind: 'transfer', destinationId: '1' }],
  ])('is incomplete with %s', (_, part) => {
    expect(entryOfDraft({ ...draft, ...part }, accounts)).toBeNull();
  });
});
