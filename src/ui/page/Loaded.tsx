import type { UseInfiniteQueryResult, UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from './Failure.tsx';

export interface LoadedProps<T> {
  /** What a read hook gave, also one that reads page by page. */
  read: UseQueryResult<T> | UseInfiniteQueryResult<T>;
  /** "Loading notes…" */
  loading: ReactNode;
  /** "Could not load notes." */
  failed: ReactNode;
  /** Offers "Try again" with the failure. */
  canRetry?: boolean;
  children: (data: T) => ReactNode;
}

/**
 * Draws what was read. Only a first read that failed takes its place; when a later one fails, what
 * is known stays and the failure stands above it.
 */
export function Loaded<T>({ read, loading, failed, canRetry = false, children }: LoadedProps<T>) {
  const failure = read.isError && (
    <Failure action={canRetry && { label: 'Try again', run: read.refetch }}>{failed}</Failure>
  );
  if (read.data === undefined) return failure || <LoadingLine>{loading}</LoadingLine>;
  return (
    <>
      {failure}
      {children(read.data)}
    </>
  );
}
