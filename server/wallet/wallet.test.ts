/*
 * Tests the wallet through its HTTP API, on a test server with a signed-in user. One test sends
 * bodies that must be refused, the other removes, tries to change and restores a transaction.
 */
import { expect, test } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData } from '#/api/appData.ts';
import { connectToTestServer, signIn } from '../testBed.ts';

const post = (path: string, data: object) =>
  apiRequest({ url: `/api/v1/wallet/${path}`, method: 'POST', data });

/**
 * Keyed by path, so that valid[path] finds the body to spoil.
 */
const valid = {
  accounts: { name: 'Purse', currency: 'EUR', account_type: 'cash', icon: null, color: null },
  transactions: {
    account_id: 1,
    kind: 'expense',
    amount: '4.20',
    description: 'Tea',
    timestamp: '2026-03-09T12:00:00+01:00',
  },
};

test('rejects values that no screen could show', async () => {
  connectToTestServer();
  await signIn();
  // Both bodies must first pass unchanged; otherwise a refusal below could come from something
  // other than the changed field.
  await post('accounts', valid.accounts);
  await post('transactions', valid.transactions);
  // February 30 does not exist, the year 0 date falls into the year before it in UTC, and 400
  // nines overflow a number to Infinity. Category 99 is well formed and fails only because no such
  // category is stored.
  for (const [path, change] of [
    ['transactions', { timestamp: 'garbage' }],
    ['transactions', { timestamp: '2026-02-30T12:00:00Z' }],
    ['transactions', { timestamp: '0000-01-01T00:00:00+01:00' }],
    ['transactions', { amount: '9'.repeat(400) }],
    ['transactions', { amount: '0' }],
    ['transactions', { category_id: 99 }],
    ['accounts', { name: '  ' }],
    ['accounts', { icon: 'x'.repeat(1_000_000) }],
  ] as const) {
    await expect(post(path, { ...valid[path], ...change })).rejects.toMatchObject({ status: 422 });
  }
});

test('a removed transaction can only be restored, not changed', async () => {
  connectToTestServer();
  await signIn();
  const url = '/api/v1/wallet/transactions';
  const listed = async () => (await readData<{ description: string }[]>(url)).length;
  const before = await listed();
  // Relies on transaction 1 being there right after signing in.
  await apiRequest({ url: `${url}/1`, method: 'DELETE' });
  // The body is valid, so the 404 can only come from the transaction being removed.
  const change = apiRequest({ url: `${url}/1`, method: 'PUT', data: valid.transactions });
  await expect(change).rejects.toMatchObject({ status: 404 });
  expect(await listed()).toBe(before - 1);
  await post('transactions/1/restore', {});
  expect(await listed()).toBe(before);
});
