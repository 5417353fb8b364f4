import { useQuery } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { WalletAccount } from '../records.ts';

/** Every read of the wallet begins so: another app's write that moves money names it in `changes`. */
export const walletKey = ['wallet'];

/** The accounts alone, for choosing what something is paid from. */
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
