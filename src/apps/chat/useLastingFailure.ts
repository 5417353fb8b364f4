import { useState } from 'react';

/**
 * Why a polled read has failed, until it has an answer. Each new attempt takes away the error of one
 * that never had any, and its screen would flicker between failing and loading.
 */
export function useLastingFailure(read: { data: unknown; error: Error | null }): Error | null {
  const [last, setLast] = useState(read.error);
  const failure = read.error ?? (read.data === undefined ? last : null);
  if (failure !== last) setLast(failure);
  return failure;
}
