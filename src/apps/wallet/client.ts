/*
 * Reads the wallet from the server and sends the changes to it. Four lists are fetched together
 * into one cached query per user, and a second view lays the unanswered saves over them. The saves
 * go through `useWalletSave`, which marks the wallet's key as changed. Edits, removals and
 * restores of a transaction are tied together by its path, which serves as address and as the name
 * of what they are about.
 */
import { useIsMutating, useQuery } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { create, recordSender, remove, setValues } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  atTheirDays,
  listedTransaction,
  type SavingsGoal,
  type TransactionEntry,
  type UnsavedTransaction,
  type WalletAccount,
  type WalletCategory,
  type WalletData,
  type WalletTransaction,
} from './records.ts';
import { readAccounts, walletKey } from './shared/client.ts';

const walletUrl = '/api/v1/wallet';
const transactionsUrl = `${walletUrl}/transactions`;

/** The whole wallet in one request. Every save refetches it. */
export const useWalletData = () => useQuery(walletQuery());

/** Its lists as the user has left them. Sums are made of `useWalletData`: as read. */
export const useWalletAsLeft = () => useAsLeft(walletQuery(), walletAsLeft, walletUrl).data;

function walletAsLeft(wallet: WalletData, { list }: OnTheirWay): WalletData {
  const { accounts, goals, categories } = wallet;
  const transactions = list<UnsavedTransaction, TransactionEntry>(wallet.transactions, {
    at: transactionsUrl,
    // The same path that edits, removals and restores use, so a pending change can be matched to
    // its transaction.
    pathOf: (one) => transactionPath(one.ledger_id),
    // Only a read tells its ledger id.
    made: ({ id, values }) => ({ ...values, id, ledger_id: `new-${id}`, shopping_thing_id: null }),
  });
  // A function, so that the mapping is done only if there is something to lay over the read list.
  const listed = () => transactions.map((one) => listedTransaction(one, accounts));
  // Compares identity, not content. When `list` hands back the very array that was read, that
  // array is passed on, and whatever is memoised on it, such as the search in the page, isn't
  // worked out again.
  const isAsRead = transactions === wallet.transactions;
  return {
    transactions: isAsRead ? wallet.transactions : atTheirDays(listed(), wallet.transactions),
    accounts: list<WalletAccount, NewAccount>(accounts, {
      at: `${walletUrl}/accounts`,
      // The form's `currency` is taken out because an account carries it inside its balance. A new
      // account starts at "0" and is shown as a spending one until it has been read.
      made: ({ numericId: id, values: { currency, ...account } }) => ({
        ...account,
        id,
        kind: 'spending',
        balance: { amount: '0', currency_code: currency },
      }),
      inOrder: newLast,
    }),
    goals: list<SavingsGoal, NewGoal>(goals, {
      at: `${walletUrl}/goals`,
      // The form has a flat `amount` and `currency`, while a goal holds them as `target`. An
      // amount of "500" becomes the target, and the balance starts at "0" in the same currency.
      made: ({ numericId: id, values: { currency, amount, ...goal } }) => ({
        ...goal,
        id,
        // Only a read tells its account.
        account_id: -1,
        status: 'active',
        target: { amount, currency_code: currency },
        balance: { amount: '0', currency_code: currency },
      }),
      inOrder: newLast,
    }),
    categories: list<WalletCategory, NewCategory>(categories, {
      at: `${walletUrl}/categories`,
      // The order of the spreads matters: the nulls are defaults that sent values may replace, and
      // the id comes last so that nothing does.
      made: ({ numericId: id, values }) => ({ icon: null, color: null, ...values, id }),
      inOrder: newLast,
    }),
  };
}

/**
 * The user is part of the key, so one user's wallet isn't shown to the next. `walletKey` comes
 * first, so that the key covers the wallets of all users as a prefix.
 */
const walletQuery = () =>
  userQuery(
    (user) => [...walletKey, user],
    ({ signal }) => readWallet(signal),
  );

/**
 * The four requests run at the same time and share one abort signal. If one fails the whole read
 * fails, so no wallet is built with a list missing.
 */
async function readWallet(signal: AbortSignal): Promise<WalletData> {
  const [accounts, transactions, goals, categories] = await Promise.all([
    readAccounts(signal),
    readTransactions(signal),
    readData<SavingsGoal[]>(`${walletUrl}/goals`, signal),
    readData<WalletCategory[]>(`${walletUrl}/categories`, signal),
  ]);
  return { accounts, transactions, goals, categories };
}

/**
 * The signal is optional because `changeTransaction` also reads the list, outside a query that
 * could give it one.
 */
const readTransactions = (signal?: AbortSignal) =>
  readData<WalletTransaction[]>(transactionsUrl, signal);

export type NewAccount = Pick<WalletAccount, 'name' | 'icon' | 'color' | 'account_type'> & {
  currency: string;
};

export type NewGoal = Pick<SavingsGoal, 'name' | 'icon' | 'color'> & {
  currency: string;
  /** The target amount. */
  amount: string;
};

type NewCategory = Pick<WalletCategory, 'account_id' | 'name'>;

/**
 * Each key is used three ways: as the last part of the address, as the list that the new record
 * belongs to, and to pick the type of the data. A new key must fit all three.
 */
interface Additions {
  accounts: NewAccount;
  goals: NewGoal;
  categories: NewCategory;
}

export const useAddToWallet = <Part extends keyof Additions>(
  part: Part,
  options: SaveOptions<Additions[Part]>,
) =>
  useWalletSave(
    (data) => listedIn(walletQuery(), create({ url: `${walletUrl}/${part}`, data }), part),
    {
      // Stands before `...options`, so a caller may give its own text.
      ifFailed: ({ name }) => `Could not add “${name}”.`,
      ...options,
    },
  );

export const useRecordTransaction = (options: SaveOptions<TransactionEntry>) =>
  useWalletSave(
    (data) =>
      listedIn(
        walletQuery(),
        create({
          url: transactionsUrl,
          data,
          changedBy: 'PUT /api/v1/wallet/transactions/{ledger_id}',
        }),
        'transactions',
      ),
    {
      ifFailed: ({ description, amount }) => `Could not add “${description}”, ${amount}.`,
      ...options,
    },
  );

type LedgerId = WalletTransaction['ledger_id'];
const transactionPath = (id: LedgerId) => serverPath`/api/v1/wallet/transactions/${id}`;

/**
 * An edit needs the present entry as well as a way to write the new one. The pair is built from
 * the id alone, and `aboutOf` names the transaction by its path.
 */
const changeTransaction = recordSender(
  'wallet/change-transaction',
  ({ id }: Edit<Partial<TransactionEntry>> & { id: LedgerId }) => ({
    // Reads the whole list and picks out the one. If the transaction is no longer there, the
    // result is undefined.
    read: async () =>
      (await readTransactions()).filter((one) => one.ledger_id === id).map(entryOf)[0],
    put: (data) => ({ url: transactionPath(id), method: 'PUT', data }),
  }),
  { aboutOf: ({ id }) => transactionPath(id) },
);

export const useChangeTransaction = (
  id: LedgerId,
  options: SaveOptions<Edit<Partial<TransactionEntry>>>,
) => useWalletSave((edit) => changeTransaction({ id, ...edit }), options);

/**
 * Reduces a transaction to the fields that can be sent, so that a read one can be compared with an
 * edit. The amount loses its currency, and a null destination or category becomes undefined.
 */
const entryOf = (transaction: WalletTransaction): TransactionEntry => ({
  account_id: transaction.account_id,
  kind: transaction.kind,
  amount: transaction.amount.amount,
  description: transaction.description,
  timestamp: transaction.timestamp,
  destination_id: transaction.destination_id ?? undefined,
  category_id: transaction.category_id ?? undefined,
});

/** `mutate` takes the time of the press, for `onSaved`: the answers may come in another order. */
export const useRemoveTransaction = (
  { ledger_id: id, description }: WalletTransaction,
  onSaved: (pressedAt: number) => void,
) =>
  useWalletSave<number>(() => remove(transactionPath(id)), {
    onSaved,
    source: `remove ${transactionPath(id)}`,
    mutationKey: removal,
    ifFailed: `Could not remove “${description}”.`,
  });

/**
 * Shared by all removals, whichever transaction they are for; `useIsRemovingSince` finds them by
 * it.
 */
const removal = ['transaction removal'];

/** Whether one is on its way that was pressed later. */
export const useIsRemovingSince = (pressedAt: number) =>
  useIsMutating({
    mutationKey: removal,
    // The variables of a removal are the time of its press. For a notice pressed at 1200, a
    // pending removal from 1500 counts and one from 900 doesn't. The comparison is strict, so a
    // removal doesn't outdate its own notice.
    predicate: ({ state }) => Number(state.variables) > pressedAt,
  }) > 0;

/**
 * Takes no data: the id in the address says what to bring back. The scope is the transaction's
 * path, the same name that its edits go by.
 */
export const useRestoreTransaction = (id: LedgerId) =>
  useWalletSave(() => setValues('POST', `${transactionPath(id)}/restore`), {
    scope: transactionPath(id),
    ifFailed: 'Could not bring the transaction back.',
  });

/** Refetches the whole wallet before `onSaved`. */
const useWalletSave = appSave({ changes: walletKey });
