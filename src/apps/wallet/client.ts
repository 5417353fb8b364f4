import { useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, useWrite } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import type {
  AccountType,
  SavingsGoal,
  TransactionKind,
  WalletAccount,
  WalletCategory,
  WalletData,
  WalletTransaction,
} from './records.ts';
import { readAccounts, walletKey } from './shared/client.ts';

const wallet = '/api/v1/wallet';

/** The whole wallet in one read. Every write reads it again. */
export function useWalletData() {
  const user = useCurrentUser();
  return useQuery({
    queryKey: [...walletKey, user?.id],
    queryFn: ({ signal }) => readWallet(signal),
    enabled: user !== null,
  });
}

async function readWallet(signal: AbortSignal): Promise<WalletData> {
  const [accounts, transactions, goals, categories] = await Promise.all([
    readAccounts(signal),
    readData<WalletTransaction[]>(`${wallet}/transactions`, signal),
    readData<SavingsGoal[]>(`${wallet}/goals`, signal),
    readData<WalletCategory[]>(`${wallet}/categories`, signal),
  ]);
  return { accounts, transactions, goals, categories };
}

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
  useWalletAction<NewAccount>(`${wallet}/accounts`, onSaved);

export interface NewGoal extends Decoration {
  name: string;
  currency: string;
  /** The target. */
  amount: string;
}
export const useCreateGoal = (onSaved: () => void) =>
  useWalletAction<NewGoal>(`${wallet}/goals`, onSaved);

export const useCreateCategory = (onSaved: () => void) =>
  useWalletAction<Pick<WalletCategory, 'account_id' | 'name'>>(`${wallet}/categories`, onSaved);

export interface TransactionEntry {
  account_id: WalletAccount['id'];
  kind: TransactionKind;
  /** As typed. */
  amount: string;
  description: string;
  timestamp: string;
  /** Of a transfer. */
  destination_id?: number;
  /** Of an expense or income that has one. */
  category_id?: number;
}
export const useRecordTransaction = (onSaved: (sent: TransactionEntry) => void) =>
  useWalletAction<TransactionEntry>(`${wallet}/transactions`, onSaved);

type LedgerId = WalletTransaction['ledger_id'];
const transactionPath = (id: LedgerId) => serverPath`/api/v1/wallet/transactions/${id}`;

export const useChangeTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletAction<TransactionEntry>(transactionPath(id), onSaved, 'PUT');

export const useRemoveTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletAction(transactionPath(id), onSaved, 'DELETE');

export const useRestoreTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletAction<Record<string, never>>(`${transactionPath(id)}/restore`, onSaved);

/** One write; the whole wallet is read again before `onSaved`. */
const useWalletAction = <Sent = void>(
  url: string,
  onSaved: (sent: Sent) => void,
  method: 'POST' | 'PUT' | 'DELETE' = 'POST',
) => useWrite<Sent>((data) => apiRequest({ url, method, data }), { changes: walletKey, onSaved });
