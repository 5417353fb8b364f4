import { useQuery } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { WalletAccount } from '../records.ts';

/** The prefix of all wallet query keys. Writes of other apps that move money name it in `changes`. */
export const walletKey = ['wallet'];

/** Only the accounts, for choosing what to pay from. */
export const useWalletAccounts = () =>
  useQuery(
    userQuery(
      (user) => [...walletKey, user, 'accounts'],
      ({ signal }) => readAccounts(signal),
    ),
  );

export function readAccounts(signal: AbortSignal): Promise<WalletAccount[]> {
  return readData('/api/v1/wallet/accounts', signal);
}
