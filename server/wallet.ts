/*
 * Serves a user's wallet over HTTP and fills it with sample data. A request body is checked by one
 * of the schemas further down, then handed to a Wallet bound to the signed-in user, which reads
 * and writes four record collections. Balances and goal statuses are not stored: each reading adds
 * up the transactions that are not removed. Amounts are decimal strings in records and bodies, and
 * whole cents while they are added.
 */
import * as z from 'zod/mini';
import {
  type SavingsGoal,
  timestampOfDay,
  type WalletAccount,
  type WalletCategory,
  type WalletTransaction,
} from '#/apps/wallet/records.ts';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import { type Family, found, Refusal, type Request, readBody } from './family.ts';
import type { Records, Store } from './store.ts';

/** Accounts, savings goals and what moved between them. All balances are computed here. */
export const wallet: Family = {
  name: 'wallet',
  routes: (api, { store }) => {
    // A Wallet holds collections but no cached totals, so a new one for each request is enough.
    // The owner comes from the session, not from the path or body, so an id in a path is looked up
    // among that user's own records.
    const mine = (c: Request) => new Wallet(store, c.get('signedIn').userId);

    api.get('/accounts', (c) => c.json({ data: mine(c).accounts() }));
    api.get('/transactions', (c) => c.json({ data: mine(c).transactions() }));
    api.get('/goals', (c) => c.json({ data: mine(c).goals() }));
    api.get('/categories', (c) => c.json({ data: mine(c).categories.list() }));

    // The body is read and checked before addAccount runs, so a refused body stores nothing. The
    // other writing routes follow the same order.
    api.post('/accounts', async (c) =>
      c.json({ data: mine(c).addAccount(await readBody(c, newAccount)) }, 201),
    );
    api.post('/goals', async (c) =>
      c.json({ data: mine(c).addGoal(await readBody(c, newGoal)) }, 201),
    );
    api.post('/categories', async (c) =>
      c.json({ data: mine(c).addCategory(await readBody(c, newCategory)) }, 201),
    );
    api.post('/transactions', async (c) =>
      c.json({ data: mine(c).addTransaction(await readBody(c, entry)) }, 201),
    );
    api.put('/transactions/:id', async (c) =>
      c.json({ data: mine(c).changeTransaction(c.req.param('id'), await readBody(c, entry)) }),
    );
    // Only marks the transaction, which is what lets the restore route bring it back with its old
    // id.
    api.delete('/transactions/:id', (c) => {
      mine(c).setRemoved(c.req.param('id'), true);
      return c.body(null, 204);
    });
    api.post('/transactions/:id/restore', (c) => {
      mine(c).setRemoved(c.req.param('id'), false);
      return c.body(null, 204);
    });
  },

  sample: ({ store, now }, userId) => {
    const mine = new Wallet(store, userId);
    writeSampleWallet(mine, now());
  },
};

/**
 * Balance is left out because it is derived. The currency is kept on the account itself, since an
 * account without transactions still has to show a balance in some currency.
 */
type StoredAccount = Omit<WalletAccount, 'balance'> & { currency: string };
type StoredGoal = Omit<SavingsGoal, 'balance' | 'status'>;
/**
 * A removed transaction stays in its collection with this flag set. Records without the flag count
 * as present.
 */
type StoredTransaction = WalletTransaction & { removed?: boolean };

class Wallet {
  readonly categories: Records<WalletCategory>;
  private readonly storedAccounts: Records<StoredAccount>;
  private readonly storedGoals: Records<StoredGoal>;
  private readonly storedTransactions: Records<StoredTransaction>;

  constructor(store: Store, owner: string) {
    this.storedAccounts = store.records('wallet-accounts', owner);
    this.storedGoals = store.records('wallet-goals', owner);
    this.storedTransactions = store.records('wallet-transactions', owner);
    this.categories = store.records('wallet-categories', owner);
  }

  accounts(): WalletAccount[] {
    // Computed once for the whole list, as each call goes through all transactions. An account
    // that no transaction touches is missing from the map and shows 0.00.
    const cents = this.balances();
    return this.storedAccounts.list().map(({ currency, ...account }) => ({
      ...account,
      balance: money(cents.get(account.id) ?? 0, currency),
    }));
  }

  /** The latest first; of one day, that is the one recorded last. */
  transactions(): WalletTransaction[] {
    // filter makes a new array, so reverse does not disturb the list that the store returned. The
    // sort is stable and keeps the reversed order for equal timestamps: if 1 and 2 share a day and
    // 3 is from an earlier one, the result is 2, 1, 3.
    return this.storedTransactions
      .list()
      .filter((one) => !one.removed)
      .reverse()
      .sort((one, other) => Date.parse(other.timestamp) - Date.parse(one.timestamp));
  }

  goals(): SavingsGoal[] {
    const cents = this.balances();
    // A goal's progress is the balance of its own savings account. With a target of 450.00, it is
    // completed from 45000 cents on, and becomes active again if money is moved out.
    return this.storedGoals.list().map((goal) => {
      const saved = cents.get(goal.account_id) ?? 0;
      return {
        ...goal,
        balance: money(saved, goal.target.currency_code),
        status: saved >= centsOf(goal.target.amount) ? 'completed' : 'active',
      };
    });
  }

  addAccount(
    { currency, ...account }: z.infer<typeof newAccount>,
    kind: WalletAccount['kind'] = 'spending',
  ) {
    // The currency is taken out and put back by name only to match the stored shape; kind is not
    // part of the body, so a request to add an account always gets 'spending'.
    return save(this.storedAccounts, { ...account, kind, currency });
  }

  addGoal({ currency, amount, ...goal }: z.infer<typeof newGoal>) {
    // The account must come first, because the goal stores its id. The two ids come from separate
    // collections and usually differ: the first goal may be 1 while its account is 4.
    const account = this.addAccount({ ...goal, currency, account_type: 'bank' }, 'savings');
    return save(this.storedGoals, {
      ...goal,
      account_id: account.id,
      target: { amount, currency_code: currency },
    });
  }

  addCategory(category: z.infer<typeof newCategory>) {
    // Checked before saving, so that no category refers to an account that does not exist. Bodies
    // from the route carry no icon or color, which leaves both null.
    found(this.storedAccounts.get(String(category.account_id)), 'Account');
    return save(this.categories, { icon: null, color: null, ...category });
  }

  addTransaction(body: Entry) {
    // The number is only a count of what is stored, so an entry that saveTransaction refuses uses
    // none up.
    const ledgerId = nextId(this.storedTransactions);
    return this.saveTransaction(ledgerId, body, null);
  }

  changeTransaction(id: string, body: Entry) {
    const before = found(this.storedTransactions.get(id), 'Transaction');
    // An Entry has no shopping_thing_id, so the link is carried over from the stored transaction;
    // otherwise an edit would drop it. The rest is replaced as a whole: a category missing from
    // the body becomes null.
    return this.saveTransaction(Number(id), body, before.shopping_thing_id);
  }

  setRemoved(id: string, removed: boolean): void {
    // Reads the collection directly, including removed transactions, because restoring has to find
    // one.
    const transaction = found(this.storedTransactions.get(id), 'Transaction');
    this.storedTransactions.save(id, { ...transaction, removed });
  }

  private saveTransaction(
    ledgerId: number,
    { amount, ...body }: Entry,
    shoppingThing: WalletTransaction['shopping_thing_id'],
  ) {
    // The currency comes from the account, not from the body: '74.30' on a GBP account is stored
    // as 74.30 GBP. All checks come before the single save, so a refused entry leaves the records
    // as they were.
    const { currency } = found(this.storedAccounts.get(String(body.account_id)), 'Account');
    if (body.kind === 'transfer') {
      // The schema leaves destination_id optional, since only transfers need it. When it is
      // missing, the lookup is for 'undefined', which is no account's id, and the transfer is
      // refused.
      const to = found(this.storedAccounts.get(String(body.destination_id)), 'Destination account');
      // A transfer has one amount that is taken from one account and added to the other unchanged,
      // so there is no place for an exchange rate.
      if (to.currency !== currency) throw new Refusal(422, 'Both accounts need the same currency.');
    }
    // The order of the spreads matters: the nulls fill in what the body omits, and the ids come
    // after the body so that they are the ones given here.
    return this.storedTransactions.save(String(ledgerId), {
      destination_id: null,
      category_id: null,
      ...body,
      id: ledgerId,
      ledger_id: ledgerId,
      amount: { amount, currency_code: currency },
      shopping_thing_id: shoppingThing,
    });
  }

  /** What each account holds, in cents. */
  private balances(): Map<number, number> {
    // Starting from nothing, an income of 100.00 into account 1 and a transfer of 30.00 from 1 to
    // 2 give 7000 for account 1 and 3000 for account 2. Going through transactions() leaves
    // removed ones out, so removing or restoring one changes balances without further work.
    const cents = new Map<number, number>();
    const add = (account: number | null, amount: number) =>
      account !== null && cents.set(account, (cents.get(account) ?? 0) + amount);
    for (const { kind, amount, account_id, destination_id } of this.transactions()) {
      const moved = centsOf(amount.amount);
      add(account_id, kind === 'income' ? moved : -moved);
      // Only a transfer credits its destination. An expense or income that happens to carry a
      // destination_id does not move money there.
      if (kind === 'transfer') add(destination_id, moved);
    }
    return cents;
  }
}

/**
 * Rounding is needed because 4.35 * 100 gives 434.99999999999994 in floating point. Whole cents
 * also keep long sums from drifting.
 */
const centsOf = (amount: string) => Math.round(Number(amount) * 100);
/**
 * Turns cents back into the string form: 1250 becomes '12.50', and -89000 becomes '-890.00'.
 */
const money = (cents: number, currency_code: string) => ({
  amount: (cents / 100).toFixed(2),
  currency_code,
});

/**
 * Works as long as records are never deleted, only marked as removed: a shorter list would give
 * out a number that is already in use, and saving would overwrite that record.
 */
const nextId = (records: Records<object>) => records.list().length + 1;

function save<T extends { id: number }>(records: Records<T>, record: Omit<T, 'id'>): T {
  const id = nextId(records);
  // The cast is needed because TypeScript cannot prove that Omit<T, 'id'> with an id added is T
  // again.
  return records.save(String(id), { ...record, id } as T);
}

/**
 * Null is accepted for both, but the keys themselves must be present in the body.
 */
const decoration = { icon: z.nullable(z.string()), color: z.nullable(z.int()) };
const name = (length: number) => z.string().check(z.minLength(1), z.maxLength(length));
const currency = z.string().check(z.regex(/^[A-Z]{3}$/));
/**
 * Accepts '12', '12.5' and '12.50', but not '-3', '.5' or '12.505'. There is no sign, since kind
 * decides the direction, and no more than two decimals, so an amount is a whole number of cents.
 */
const amount = z.string().check(z.regex(/^\d+(\.\d{1,2})?$/, 'Enter an amount such as 12.50'));

const newAccount = z.object({
  name: name(100),
  currency,
  ...decoration,
  account_type: z.enum(['bank', 'cash', 'credit']),
});
const newGoal = z.object({ name: name(32), currency, ...decoration, amount });
const newCategory = z.object({ account_id: z.int(), name: name(32) });
/**
 * Used for both adding and changing, so a change must send the complete entry.
 */
const entry = z.object({
  account_id: z.int(),
  kind: z.enum(['expense', 'income', 'transfer']),
  amount,
  description: name(255),
  timestamp: z.string(),
  destination_id: z.optional(z.int()),
  category_id: z.optional(z.int()),
});
type Entry = z.infer<typeof entry>;

/** Ten weeks of a believable life, ending today. */
function writeSampleWallet(mine: Wallet, today: Date): void {
  const everyday = mine.addAccount({
    name: 'Everyday',
    currency: 'EUR',
    icon: 'icon:landmark',
    color: 5,
    account_type: 'bank',
  }).id;
  const cash = mine.addAccount({
    name: 'Cash',
    currency: 'EUR',
    icon: null,
    color: 2,
    account_type: 'cash',
  }).id;
  const travel = mine.addAccount({
    name: 'Travel card',
    currency: 'GBP',
    icon: 'icon:plane',
    color: 6,
    account_type: 'credit',
  }).id;
  const trip = mine.addGoal({
    name: 'Two weeks in Lisbon',
    currency: 'EUR',
    icon: 'icon:sun',
    color: 1,
    amount: '1800.00',
  }).account_id;
  const bicycle = mine.addGoal({
    name: 'New bicycle',
    currency: 'EUR',
    icon: 'icon:bike',
    color: 3,
    amount: '450.00',
  }).account_id;
  // addCategory leaves the icon and color null here, so the second save replaces the record under
  // the same id with a decorated one.
  const category = (name: string, icon: string, color: number) => {
    const { id } = mine.addCategory({ account_id: everyday, name });
    mine.categories.save(String(id), { id, account_id: everyday, name, icon, color });
    return id;
  };
  const home = category('Home', 'icon:house', 5);
  const food = category('Groceries', 'icon:shopping-basket', 3);
  const out = category('Eating out', 'icon:utensils', 1);
  const transport = category('Getting around', 'icon:bike', 4);
  const fun = category('Fun', 'icon:music', 6);

  // days counts back from today. rest is spread last, so an entry can name another account in
  // place of the everyday one.
  const add = (
    days: number,
    kind: Entry['kind'],
    amount: string,
    description: string,
    rest: Partial<Entry> = {},
  ) =>
    mine.addTransaction({
      account_id: everyday,
      kind,
      amount,
      description,
      timestamp: timestampOfDay(addDays(toIsoDate(today), -days)),
      ...rest,
    });

  // Each round covers five days: with 69, salary is 69 days ago, rent 68, savings 67, cash and
  // tram 66, electricity 65. The last round ends 4 days ago, so nothing is dated in the future.
  // The three transfers of 150.00 reach the bicycle's target exactly, while the trip stays at
  // 540.00 of 1800.00.
  for (const [days, salary] of [
    [69, '2840.00'],
    [39, '2840.00'],
    [8, '2915.50'],
  ] as const) {
    add(days, 'income', salary, 'Salary');
    add(days - 1, 'expense', '890.00', 'Rent', { category_id: home });
    add(days - 2, 'transfer', '180.00', 'To Two weeks in Lisbon', { destination_id: trip });
    add(days - 2, 'transfer', '150.00', 'To New bicycle', { destination_id: bicycle });
    add(days - 3, 'transfer', '100.00', 'Cash machine', { destination_id: cash });
    add(days - 3, 'expense', '49.00', 'Monthly tram ticket', { category_id: transport });
    add(days - 4, 'expense', '38.20', 'Electricity', { category_id: home });
  }
  const shops = ['Market hall', 'Corner shop', 'Weekly shop', 'Bakery'];
  for (let days = 68; days >= 0; days -= 3) {
    // Varies the price without randomness, between 12.35 and 52.35. For day 68, 476 % 41 is 25,
    // which gives 37.35 at 'Market hall', as 68 % 4 is 0.
    const amount = (12 + ((days * 7) % 41) + 0.35).toFixed(2);
    add(days, 'expense', amount, shops[days % shops.length] ?? 'Shop', { category_id: food });
  }
  for (const [days, amount, description, category_id] of [
    [58, '24.00', 'Concert at the harbour', fun],
    [51, '31.40', 'Dinner with Noor', out],
    [44, '17.90', 'Paperbacks', fun],
    [33, '62.00', 'Winter tyres for the bike', transport],
    [26, '28.60', 'Pizza for four', out],
    [19, '12.50', 'Cinema', fun],
    [12, '44.80', 'Birthday present for Sam', fun],
    [5, '19.20', 'Lunch by the canal', out],
    [1, '9.60', 'Coffee and cake', out],
  ] as const) {
    add(days, 'expense', amount, description, { category_id });
  }
  add(24, 'income', '120.00', 'Sold the old desk', { account_id: cash });
  add(22, 'expense', '6.50', 'Flowers', { account_id: cash });
  add(4, 'expense', '8.00', 'Flea market', { account_id: cash });
  // Income rather than a transfer, because this account is in GBP and the everyday one in EUR.
  add(40, 'income', '300.00', 'Topped up', { account_id: travel });
  add(30, 'expense', '74.30', 'Train to Edinburgh', { account_id: travel });
  add(29, 'expense', '41.75', 'Dinner on the Royal Mile', { account_id: travel });
}
