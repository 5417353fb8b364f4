import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { type Answer, apiRequest } from '#/api/apiRequest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import type {
  AccountType,
  TransactionKind,
  WalletAccount,
  WalletCategory,
  WalletData,
  WalletTransaction,
} from './records.ts';

const wallet = '/api/v1/wallet';

/** The whole wallet in one read. Every write reads it again. */
export function useWalletData() {
  const user = useCurrentUser();
  return useQuery({
    queryKey: ['wallet', user?.id],
    queryFn: ({ signal }) => readWallet(signal),
    enabled: user !== null,
  });
}

async function readWallet(signal: AbortSignal): Promise<WalletData> {
  const read = async <Part extends keyof WalletData>(part: Part) =>
    (
      await apiRequest<Answer<WalletData[Part]>>({
        url: `${wallet}/${part}`,
        method: 'GET',
        signal,
      })
    ).data;
  const [accounts, transactions, goals, categories] = await Promise.all([
    read('accounts'),
    read('transactions'),
    read('goals'),
    read('categories'),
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

export const useChangeTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletAction<TransactionEntry>(serverPath`/api/v1/wallet/transactions/${id}`, onSaved, 'PUT');

export const useRemoveTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletAction(serverPath`/api/v1/wallet/transactions/${id}`, onSaved, 'DELETE');

export const useRestoreTransaction = (id: LedgerId, onSaved: () => void) =>
  useWalletAction<Record<string, never>>(
    serverPath`/api/v1/wallet/transactions/${id}/restore`,
    onSaved,
  );

/**
 * One write. `onSaved` is given what was sent, once the screens on view have read the wallet again,
 * so that a dialog closes onto fresh numbers; also when the piece that sent it has gone by then.
 */
function useWalletAction<Body = void>(
  url: string,
  onSaved: (sent: Body) => void,
  method: 'POST' | 'PUT' | 'DELETE' = 'POST',
) {
  const cache = useQueryClient();
  return useMutation({
    mutationFn: (data: Body) => apiRequest<unknown>({ url, method, data }),
    onSuccess: async (_answer, sent) => {
      await cache.invalidateQueries({ queryKey: ['wallet'] });
      onSaved(sent);
    },
  });
}
