import { useState } from 'react';

/**
 * Why a polled query has failed, kept until it succeeds. Each new attempt clears the error of a query
 * that has never succeeded, so its screen would flicker between failed and loading.
 */
export function useLastingFailure(read: { data: unknown; error: Error | null }): Error | null {
  const [last, setLast] = useState(read.error);
  const failure = read.error ?? (read.data === undefined ? last : null);
  if (failure !== last) setLast(failure);
  return failure;
}
