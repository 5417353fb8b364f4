import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { startIdleFetches } from '#/ui/kit/idleFetches.ts';

/** Fetches the other screens once the one on view has all that it reads for the first time. */
export function useIdleFetches(): void {
  const cache = useQueryClient();
  useEffect(() => {
    const isReading = () =>
      cache.isFetching({ predicate: ({ state }) => state.status === 'pending' }) > 0;
    return startIdleFetches(isReading);
  }, [cache]);
}
