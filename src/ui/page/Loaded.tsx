import type { ReactNode } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from './Failure.tsx';

/** What a read hook gives, also one that reads page by page or joins several reads. */
interface AnyRead {
  data: unknown;
  isError: boolean;
  refetch: () => unknown;
}

export interface LoadedProps<Read extends AnyRead> {
  read: Read;
  /** "Loading notes…" */
  loading: ReactNode;
  /** "Could not load notes." */
  failed: ReactNode;
  /** Offers "Try again" with the failure. */
  canRetry?: boolean;
  children: (data: Exclude<Read['data'], undefined>) => ReactNode;
}

/**
 * Draws what was read. Only a first read that failed takes its place; when a later one fails, what
 * is known stays and the failure stands above it.
 */
export function Loaded<Read extends AnyRead>({
  read,
  loading,
  failed,
  canRetry = false,
  children,
}: LoadedProps<Read>) {
  const failure = read.isError && (
    <Failure action={canRetry && { label: 'Try again', run: read.refetch }}>{failed}</Failure>
  );
  if (read.data === undefined) return failure || <LoadingLine>{loading}</LoadingLine>;
  return (
    <>
      {failure}
      {children(read.data as Exclude<Read['data'], undefined>)}
    </>
  );
}
