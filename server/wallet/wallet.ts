/*
 * Keeps one user's accounts, goals, categories and transactions, and works out what follows from
 * them. Writing methods check that the records they refer to exist before they save. Balances and
 * goal statuses are computed on each reading from the transactions that are not removed, so no
 * stored total has to be kept in step.
 */
import type {
  SavingsGoal,
  WalletAccount,
  WalletCategory,
  WalletTransaction,
} from '#/apps/wallet/records.ts';
import { found, Refusal } from '../family.ts';
import type { Records, Store } from '../store.ts';
import type { Entry, NewAccount, NewGoal } from './bodies.ts';

type Decoration = Pick<WalletCategory, 'icon' | 'color'>;
/**
 * Has its own currency because the balance, which would carry it, is not stored.
 */
type StoredAccount = Omit<WalletAccount, 'balance'> & { currency: string };
type StoredGoal = Omit<SavingsGoal, 'balance' | 'status'>;
type StoredTransaction = WalletTransaction & { removed?: boolean };

/** A user's wallet. All balances are computed here. Other families also record transactions through it. */
export class Wallet {
  private readonly storedCategories: Records<WalletCategory>;
  private readonly storedAccounts: Records<StoredAccount>;
  private readonly storedGoals: Records<StoredGoal>;
  private readonly storedTransactions: Records<StoredTransaction>;

  constructor(store: Store, owner: string) {
    this.storedAccounts = store.records('wallet-accounts', owner);
    this.storedGoals = store.records('wallet-goals', owner);
    this.storedTransactions = store.records('wallet-transactions', owner);
    this.storedCategories = store.records('wallet-categories', owner);
  }

  accounts(): WalletAccount[] {
    const cents = this.balances();
    // The currency moves from the account into its balance. Accounts without transactions have no
    // entry in the map and count as 0.
    return this.storedAccounts.list().map(({ currency, ...account }) => ({
      ...account,
      balance: money(cents.get(account.id) ?? 0, currency),
    }));
  }

  /** Latest first; on the same day, the one recorded last. */
  transactions(): WalletTransaction[] {
    // Reversing puts later records first, and the stable sort keeps that order where timestamps
    // are equal. filter has already made a copy, so the store's own list is not reversed.
    return this.storedTransactions
      .list()
      .filter((one) => !one.removed)
      .reverse()
      .sort((one, other) => Date.parse(other.timestamp) - Date.parse(one.timestamp));
  }

  goals(): SavingsGoal[] {
    const cents = this.balances();
    return this.storedGoals.list().map((goal) => {
      // Compared in cents, not as strings, where '90.00' would come after '450.00'.
      const saved = cents.get(goal.account_id) ?? 0;
      return {
        ...goal,
        balance: money(saved, goal.target.currency_code),
        status: saved >= centsOf(goal.target.amount) ? 'completed' : 'active',
      };
    });
  }

  addAccount({ currency, ...account }: NewAccount, kind: WalletAccount['kind'] = 'spending') {
    return save(this.storedAccounts, { ...account, kind, currency });
  }

  addGoal({ currency, amount, ...goal }: NewGoal) {
    // A goal gets a savings account of its own with the same name, icon and color. Money is saved
    // by a transfer into that account; the goal itself holds only the target.
    const account = this.addAccount({ ...goal, currency, account_type: 'bank' }, 'savings');
    return save(this.storedGoals, {
      ...goal,
      account_id: account.id,
      target: { amount, currency_code: currency },
    });
  }

  categories(): WalletCategory[] {
    return this.storedCategories.list();
  }

  /** Undefined if it has been removed. */
  transaction(id: number | string): WalletTransaction | undefined {
    const transaction = this.storedTransactions.get(id);
    return transaction?.removed ? undefined : transaction;
  }

  addCategory(category: Pick<WalletCategory, 'account_id' | 'name'> & Partial<Decoration>) {
    found(this.storedAccounts.get(category.account_id), 'Account');
    // The nulls come first, so an icon or color that the caller gives replaces them.
    return save(this.storedCategories, { icon: null, color: null, ...category });
  }

  /** @param shoppingThing the thing in Shopping whose purchase this is */
  addTransaction(body: Entry, shoppingThing: WalletTransaction['shopping_thing_id'] = null) {
    return this.saveTransaction(this.storedTransactions.nextId(), body, shoppingThing);
  }

  changeTransaction(id: number | string, body: Entry) {
    // Looking it up through transaction() makes a removed one count as not found, so it has to be
    // restored before it can be changed. The link to the shopping thing is kept, as the body
    // cannot carry it.
    const before = found(this.transaction(id), 'Transaction');
    return this.saveTransaction(Number(id), body, before.shopping_thing_id);
  }

  setRemoved(id: number | string, removed: boolean): void {
    // Bypasses transaction(), which hides removed records and would make restoring impossible.
    const transaction = found(this.storedTransactions.get(id), 'Transaction');
    this.storedTransactions.save(id, { ...transaction, removed });
  }

  private saveTransaction(
    ledgerId: number,
    { amount, ...body }: Entry,
    shoppingThing: WalletTransaction['shopping_thing_id'],
  ) {
    // The account decides the currency of the transaction; a body has only the bare amount.
    const { currency } = found(this.storedAccounts.get(body.account_id), 'Account');
    if (body.kind === 'transfer') {
      const to = found(this.storedAccounts.get(body.destination_id ?? ''), 'Destination account');
      // The same number is taken from one account and added to the other, which is right only
      // within one currency.
      if (to.currency !== currency) throw new Refusal(422, 'Both accounts need the same currency.');
    }
    // A category is optional, but one that is given must exist.
    if (body.category_id !== undefined && !this.storedCategories.get(body.category_id)) {
      throw new Refusal(422, 'This category is not known.');
    }
    // Adding and changing both end here; with an existing id, the record is replaced. Fields that
    // the body omits become null, even if they had a value before.
    return this.storedTransactions.save(ledgerId, {
      destination_id: null,
      category_id: null,
      ...body,
      id: ledgerId,
      ledger_id: ledgerId,
      amount: { amount, currency_code: currency },
      shopping_thing_id: shoppingThing,
    });
  }

  /** The balance of each account, in cents. */
  private balances(): Map<number, number> {
    const cents = new Map<number, number>();
    const add = (account: number | null, amount: number) =>
      account !== null && cents.set(account, (cents.get(account) ?? 0) + amount);
    // An expense of 12.50 adds -1250 to its account, an income 1250. A transfer does both: -1250
    // at the source and 1250 at the destination, so the total over all accounts stays the same.
    for (const { kind, amount, account_id, destination_id } of this.transactions()) {
      const moved = centsOf(amount.amount);
      add(account_id, kind === 'income' ? moved : -moved);
      if (kind === 'transfer') add(destination_id, moved);
    }
    return cents;
  }
}

/**
 * 19.99 * 100 falls just short of 1999 in floating point, so the product is rounded to whole
 * cents.
 */
const centsOf = (amount: string) => Math.round(Number(amount) * 100);
const money = (cents: number, currency_code: string) => ({
  amount: (cents / 100).toFixed(2),
  currency_code,
});

/**
 * The id is both the key and a field of the record, so that a record from list() can be looked up
 * again.
 */
function save<T extends { id: number }>(records: Records<T>, record: Omit<T, 'id'>): T {
  const id = records.nextId();
  return records.save(id, { ...record, id } as T);
}
