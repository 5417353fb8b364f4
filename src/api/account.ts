import { useQuery } from '@tanstack/react-query';
import { getAccount } from './iam.ts';
import { useCurrentUser, useIsSignedIn } from './tokens.ts';

/**
 * The signed-in user's account. Its key is the user's id and not the token, so a token renewal never
 * unmounts the pages that depend on it.
 */
export function useAccount() {
  const userId = useCurrentUser()?.id ?? null;
  const signedIn = useIsSignedIn();
  return useQuery({
    queryKey: ['current-user', userId],
    queryFn: async ({ signal }) => (await getAccount(signal)).data,
    enabled: signedIn,
    retry: false,
    staleTime: 0,
    // Several components of each page use it: they share the first one's request.
    refetchOnMount: false,
  });
}
