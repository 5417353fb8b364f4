import { addDays, dayOfInstant, localNoon } from '#/ui/dates/dates.ts';
import { formatMoney } from '#/ui/money/money.ts';

/** An amount as the server sends it: a decimal text with a point, and an ISO 4217 code. */
export interface WalletAmount {
  amount: string;
  currency_code: string;
}

export type AccountType = 'bank' | 'cash' | 'credit';
export type TransactionKind = 'expense' | 'income' | 'transfer';

export interface WalletAccount {
  id: number;
  name: string;
  /** A savings account belongs to a savings goal. */
  kind: 'spending' | 'savings';
  account_type: AccountType;
  balance: WalletAmount;
  icon: string | null;
  color: number | null;
}

export interface SavingsGoal {
  id: number;
  /** The savings account that holds the goal's money. */
  account_id: number;
  name: string;
  target: WalletAmount;
  balance: WalletAmount;
  status: string;
  icon: string | null;
  color: number | null;
}

export interface WalletCategory {
  id: number;
  account_id: number;
  name: string;
  icon: string | null;
  color: number | null;
}

export interface WalletTransaction {
  /** Identifies a row. Requests and links use the `ledger_id`. */
  id: number | string;
  ledger_id: number | string;
  /** The account that the money leaves or, for an income, enters. */
  account_id: number;
  kind: TransactionKind;
  /** Always positive: the kind tells the direction. */
  amount: WalletAmount;
  description: string;
  timestamp: string;
  destination_id: number | null;
  category_id: number | null;
  /** The thing in Shopping that was bought. */
  shopping_thing_id: number | string | null;
}

/** A transaction as it is sent. */
export interface TransactionEntry {
  account_id: WalletAccount['id'];
  kind: TransactionKind;
  /** With a decimal point, however it was typed. */
  amount: string;
  description: string;
  timestamp: string;
  /** Only for a transfer. */
  destination_id?: number | undefined;
  /** Only for an expense or income that has a category. */
  category_id?: number | undefined;
}

/** One that is new or was changed. An unchanged amount is still as it was read. */
export type UnsavedTransaction = Omit<WalletTransaction, 'amount' | OptionalId> &
  Partial<Pick<WalletTransaction, OptionalId>> & { amount: string | WalletAmount };
type OptionalId = 'destination_id' | 'category_id';

export interface WalletData {
  accounts: WalletAccount[];
  transactions: WalletTransaction[];
  goals: SavingsGoal[];
  categories: WalletCategory[];
}

/** Digits with at most two decimals after a point, above 0 and below a trillion. */
export function isValidWalletAmount(text: string): boolean {
  return /^\d+(\.\d{1,2})?$/.test(text) && Number(text) > 0 && Number(text) < 1e12;
}

/** A typed amount as it is sent. Some phones' keypads have only a comma. */
export function parseWalletAmount(typed: string): string | undefined {
  const amount = typed.trim().replace(',', '.');
  return isValidWalletAmount(amount) ? amount : undefined;
}

export function formatWalletAmount({ amount, currency_code }: WalletAmount): string {
  return formatMoney(amount, currency_code);
}

export function sumAccountBalances(
  accounts: readonly WalletAccount[],
  currency: string,
  savings: boolean,
): number {
  return sum(
    accounts
      .filter(({ kind, balance }) => (kind === 'savings') === savings && isIn(currency, balance))
      .map(({ balance }) => balance),
  );
}

export interface CurrencySummary {
  currency: string;
  available: number;
  setAside: number;
  /** This month's income and expenses. Transfers count as neither. */
  monthIn: number;
  monthOut: number;
}

/** One summary for each currency in use, in the order of the accounts. */
export function summariseWallet(
  accounts: readonly WalletAccount[],
  transactions: readonly WalletTransaction[],
  today: string,
): CurrencySummary[] {
  const month = today.slice(0, 7);
  // Converting a timestamp to a local day is slow. Timezones are less than two days apart, so older
  // transactions can be excluded by comparing text.
  const earliest = addDays(`${month}-01`, -2);
  const ofMonth = transactions.filter(
    (one) => one.timestamp >= earliest && transactionDay(one).startsWith(month),
  );
  const moved = (currency: string, kind: TransactionKind) =>
    sum(ofMonth.filter((one) => one.kind === kind && isIn(currency, one.amount)).map(amountOf));
  const currencies = new Set(accounts.map(({ balance }) => balance.currency_code));
  return [...currencies].map((currency) => ({
    currency,
    available: sumAccountBalances(accounts, currency, false),
    setAside: sumAccountBalances(accounts, currency, true),
    monthIn: moved(currency, 'income'),
    monthOut: moved(currency, 'expense'),
  }));
}

/** The transactions of an account, given by its id as text, whose description contains the search text. */
export function findTransactions(
  transactions: readonly WalletTransaction[],
  accountId: string,
  search: string,
): WalletTransaction[] {
  const words = search.trim().toLowerCase();
  return transactions.filter(
    (one) =>
      (!accountId ||
        String(one.account_id) === accountId ||
        String(one.destination_id) === accountId) &&
      one.description.toLowerCase().includes(words),
  );
}

/** A transaction with values that are on their way, as the server will list it. */
export function listedTransaction(
  sent: UnsavedTransaction,
  accounts: readonly WalletAccount[],
): WalletTransaction {
  const { amount, destination_id = null, category_id = null } = sent;
  const account = accounts.find(({ id }) => id === sent.account_id);
  const currency_code = account?.balance.currency_code ?? '';
  const money = typeof amount === 'string' ? { amount, currency_code } : amount;
  return { ...sent, amount: money, destination_id, category_id };
}

/**
 * Those that are new, or have come to another day, stand with the others of their day, or else first. Elsewhere in the
 * list, they would take that whole day with them.
 */
export function atTheirDays(
  left: readonly WalletTransaction[],
  read: readonly WalletTransaction[],
): WalletTransaction[] {
  const times = new Map(read.map(({ id, timestamp }) => [id, timestamp]));
  const isInPlace = ({ id, timestamp }: WalletTransaction) => times.get(id) === timestamp;
  const dayOf = ({ timestamp }: WalletTransaction) => timestamp.slice(0, 10);
  const rows = left.filter(isInPlace);
  for (const one of left.filter((other) => !isInPlace(other)).reverse()) {
    const place = rows.findIndex((other) => dayOf(other) === dayOf(one));
    rows.splice(Math.max(0, place), 0, one);
  }
  return rows;
}

/** The accounts that money can be transferred to from `source`. */
export function transferDestinations(
  accounts: readonly WalletAccount[],
  source: WalletAccount | undefined,
): WalletAccount[] {
  return accounts.filter(
    (one) => source && one.id !== source.id && isIn(source.balance.currency_code, one.balance),
  );
}

export function transactionDay({ timestamp }: WalletTransaction): string {
  return dayOfInstant(timestamp);
}

/** A chosen day is sent as noon local time; that of the `stored` time stays exact. */
export function timestampOfDay(day: string, stored?: string): string {
  return stored && dayOfInstant(stored) === day ? stored : localNoon(day).toISOString();
}

const amountOf = ({ amount }: WalletTransaction) => amount;
const isIn = (currency: string, money: WalletAmount) => money.currency_code === currency;

/** Adds up whole cents, so that rounding errors don't accumulate. */
const sum = (amounts: readonly WalletAmount[]) =>
  amounts.reduce((cents, { amount }) => cents + Math.round(Number(amount) * 100), 0) / 100;
