import { useQuery } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { create, recordSender, remove, setValues } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { type Call, listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { type OnTheirWay, useAsLeft, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SaveOptions, useSave } from '#/api/useSave.ts';
import {
  type AccountType,
  atTheirDays,
  listedTransaction,
  type SavingsGoal,
  type TransactionEntry,
  type UnsavedTransaction,
  type WalletCategory,
  type WalletData,
  type WalletTransaction,
} from './records.ts';
import { readAccounts, walletKey } from './shared/client.ts';

const walletUrl = '/api/v1/wallet';
const transactionsUrl = `${walletUrl}/transactions`;

/** The whole wallet in one request. Every save refetches it. */
export const useWalletData = () => useQuery(walletQuery());

/** Its transactions as the user has left them. Balances and sums are those of `useWalletData`: as read. */
export const useTransactions = () =>
  useAsLeft(walletQuery(), walletAsLeft, transactionsUrl).data?.transactions;

function walletAsLeft(wallet: WalletData, { list }: OnTheirWay): WalletData {
  const { accounts } = wallet;
  const transactions = list<UnsavedTransaction, TransactionEntry>(wallet.transactions, {
    at: transactionsUrl,
    pathOf: (one) => transactionPath(one.ledger_id),
    // Only a read tells its ledger id.
    made: ({ id, values }) => ({ ...values, id, ledger_id: `new-${id}`, shopping_thing_id: null }),
  });
  if (transactions === wallet.transactions) return wallet;
  const listed = transactions.map((one) => listedTransaction(one, accounts));
  return { ...wallet, transactions: atTheirDays(listed, wallet.transactions) };
}

/** What is on its way into a part of the wallet. It can be chosen only once the server has it. */
export function useNewInWallet<Part extends keyof Additions>(
  part: Part,
  listed: readonly object[],
) {
  const url = `${walletUrl}/${part}`;
  return useOnTheirWay(url).added<Additions[Part]>(url, listed);
}

const walletQuery = () =>
  userQuery(
    (user) => [...walletKey, user],
    ({ signal }) => readWallet(signal),
  );

async function readWallet(signal: AbortSignal): Promise<WalletData> {
  const [accounts, transactions, goals, categories] = await Promise.all([
    readAccounts(signal),
    readTransactions(signal),
    readData<SavingsGoal[]>(`${walletUrl}/goals`, signal),
    readData<WalletCategory[]>(`${walletUrl}/categories`, signal),
  ]);
  return { accounts, transactions, goals, categories };
}

const readTransactions = (signal?: AbortSignal) =>
  readData<WalletTransaction[]>(transactionsUrl, signal);

interface Decoration {
  icon: string | null;
  color: number | null;
}

export interface NewAccount extends Decoration {
  name: string;
  currency: string;
  account_type: AccountType;
}

export interface NewGoal extends Decoration {
  name: string;
  currency: string;
  /** The target amount. */
  amount: string;
}

interface Additions {
  accounts: NewAccount;
  goals: NewGoal;
  categories: Pick<WalletCategory, 'account_id' | 'name'>;
}

export const useAddToWallet = <Part extends keyof Additions>(
  part: Part,
  options: SaveOptions<Additions[Part]>,
) =>
  useWalletSave(
    (data) => listedIn(walletQuery(), create({ url: `${walletUrl}/${part}`, data }), part),
    {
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

const changeTransaction = recordSender(
  'wallet/change-transaction',
  ({ id }: Edit<Partial<TransactionEntry>> & { id: LedgerId }) => ({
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

const entryOf = (transaction: WalletTransaction): TransactionEntry => ({
  account_id: transaction.account_id,
  kind: transaction.kind,
  amount: transaction.amount.amount,
  description: transaction.description,
  timestamp: transaction.timestamp,
  destination_id: transaction.destination_id ?? undefined,
  category_id: transaction.category_id ?? undefined,
});

/** `mutate` takes the number of the press, for `onSaved`. */
export const useRemoveTransaction = (
  { ledger_id: id, description }: WalletTransaction,
  onSaved: (turn: number) => void,
) =>
  useWalletSave<number>(() => remove(transactionPath(id)), {
    onSaved,
    source: `remove ${transactionPath(id)}`,
    ifFailed: `Could not remove “${description}”.`,
  });

export const useRestoreTransaction = (id: LedgerId) =>
  useWalletSave(() => setValues('POST', `${transactionPath(id)}/restore`), {
    scope: transactionPath(id),
    ifFailed: 'Could not bring the transaction back.',
  });

/** Refetches the whole wallet before `onSaved`. */
const useWalletSave = <Sent = void>(callOf: (sent: Sent) => Call, options: SaveOptions<Sent>) =>
  useSave(callOf, { changes: walletKey, ...options });
