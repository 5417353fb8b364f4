import { useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestDeletion, useWrite, type WriteOptions } from '#/api/appData.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { dayOfInstant } from '#/ui/dates/dates.ts';
import {
  type AccountType,
  type SavingsGoal,
  type TransactionKind,
  transactionDay,
  type WalletAccount,
  type WalletCategory,
  type WalletData,
  type WalletTransaction,
} from './records.ts';
import { readAccounts, walletKey } from './shared/client.ts';

const wallet = '/api/v1/wallet';

/** The whole wallet in one request. Every write refetches it. */
export const useWalletData = () => useQuery(walletQuery());

const walletQuery = () =>
  userQuery(
    (user) => [...walletKey, user],
    ({ signal }) => readWallet(signal),
  );

async function readWallet(signal: AbortSignal): Promise<WalletData> {
  const [accounts, transactions, goals, categories] = await Promise.all([
    readAccounts(signal),
    readTransactions(signal),
    readData<SavingsGoal[]>(`${wallet}/goals`, signal),
    readData<WalletCategory[]>(`${wallet}/categories`, signal),
  ]);
  return { accounts, transactions, goals, categories };
}

const readTransactions = (signal?: AbortSignal) =>
  readData<WalletTransaction[]>(`${wallet}/transactions`, signal);

interface Decoration {
  icon: string | null;
  color: number | null;
}

export interface NewAccount extends Decoration {
  name: string;
  currency: string;
  account_type: AccountType;
}
export const useCreateAccount = (onSaved: () => void) =>
  useWalletCreation<NewAccount>(
    'accounts',
    ({ accounts }, sent) => accounts.filter(({ name }) => name === sent.name),
    onSaved,
  );

export interface NewGoal extends Decoration {
  name: string;
  currency: string;
  /** The target amount. */
  amount: string;
}
export const useCreateGoal = (onSaved: () => void) =>
  useWalletCreation<NewGoal>(
    'goals',
    ({ goals }, sent) => goals.filter(({ name }) => name === sent.name),
    onSaved,
  );

export const useCreateCategory = (onSaved: () => void) =>
  useWalletCreation<Pick<WalletCategory, 'account_id' | 'name'>>(
    'categories',
    ({ categories }, sent) =>
      categories.filter((one) => one.account_id === sent.account_id && one.name === sent.name),
    onSaved,
  );

export interface TransactionEntry {
  account_id: WalletAccount['id'];
  kind: TransactionKind;
  /** As typed. */
  amount: string;
  description: string;
  timestamp: string;
  /** Only for a transfer. */
  destination_id?: number | undefined;
  /** Only for an expense or income that has a category. */
  category_id?: number | undefined;
}
export const useRecordTransaction = (onSaved: (sent: TransactionEntry) => void) =>
  useWalletCreation<TransactionEntry>(
    'transactions',
    ({ transactions }, sent) =>
      transactions.filter(
        (one) =>
          one.account_id === sent.account_id &&
          one.description === sent.description &&
          Number(one.amount.amount) === Number(sent.amount) &&
          transactionDay(one) === dayOfInstant(sent.timestamp),
      ),
    onSaved,
  );

type LedgerId = WalletTransaction['ledger_id'];
const transactionPath = (id: LedgerId) => serverPath`/api/v1/wallet/transactions/${id}`;

export const useChangeTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletWrite(
    onNewest<TransactionEntry, unknown>({
      read: async () => {
        const newest = (await readTransactions()).find((one) => one.ledger_id === id);
        if (!newest) throw new Error('This transaction is no longer there.');
        return entryOf(newest);
      },
      put: (data) => apiRequest({ url: transactionPath(id), method: 'PUT', data }),
    }),
    { onSaved, scope: transactionPath(id) },
  );

const entryOf = (transaction: WalletTransaction): TransactionEntry => ({
  account_id: transaction.account_id,
  kind: transaction.kind,
  amount: transaction.amount.amount,
  description: transaction.description,
  timestamp: transaction.timestamp,
  destination_id: transaction.destination_id ?? undefined,
  category_id: transaction.category_id ?? undefined,
});

export const useRemoveTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletWrite(() => requestDeletion(transactionPath(id)), { onSaved });

export const useRestoreTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletWrite(
    () => apiRequest({ url: `${transactionPath(id)}/restore`, method: 'POST', data: {} }),
    {
      onSaved,
      failedAfterLeaving: () => ({ message: 'Could not bring the transaction back.' }),
    },
  );

/** `alike` finds the sent record in the wallet, so that a lost response doesn't lead to a duplicate. */
function useWalletCreation<Sent>(
  path: 'accounts' | 'goals' | 'categories' | 'transactions',
  alike: (all: WalletData, sent: Sent) => { id: number | string }[],
  onSaved: (sent: Sent) => void,
) {
  return useWalletWrite(
    (data: Sent): Promise<unknown> =>
      apiRequest({ url: `${wallet}/${path}`, method: 'POST', data }),
    { onSaved, madeIn: madeIn(walletQuery(), alike) },
  );
}

/** Refetches the whole wallet before `onSaved`, and after a refusal, when the screen may be outdated. */
const useWalletWrite = <Sent = void, Answered = unknown>(
  request: (sent: Sent) => Promise<Answered>,
  options: Partial<WriteOptions<Sent, Answered>>,
) => useWrite(request, { changes: walletKey, rereadsAfterFailure: true, ...options });
