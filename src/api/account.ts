import { useQuery } from '@tanstack/react-query';
import { getAccount } from './iam.ts';
import { useCurrentUser, useIsSignedIn } from './tokens.ts';

/**
 * The signed-in user's account. It is known by the user's id, so a renewed token never takes it,
 * and the page that hangs on it, away.
 */
export function useAccount() {
  const userId = useCurrentUser()?.id ?? null;
  const signedIn = useIsSignedIn();
  return useQuery({
    queryKey: ['current-user', userId],
    queryFn: async ({ signal }) => (await getAccount(signal)).data,
    enabled: signedIn,
    retry: false,
    networkMode: 'always',
    staleTime: 0,
    // Every page has several pieces that use it: they share what the first of them read.
    refetchOnMount: false,
  });
}
