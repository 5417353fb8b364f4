import type { ReactNode } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import look from './jobs.module.css';

interface JobsLoadStateProps<Data> {
  read: { data: Data | undefined; isError: boolean; isFetching: boolean; refetch: () => unknown };
  children: (data: Data) => ReactNode;
}

/** Stands in for a read without an answer. When a later one fails, what is known stays below it. */
export function JobsLoadState<Data>({ read, children }: JobsLoadStateProps<Data>) {
  const failure = read.isError && !read.isFetching && (
    <Failure action={{ label: 'Retry', run: () => read.refetch() }}>Could not load Jobs.</Failure>
  );
  if (read.data === undefined) return failure || <LoadingLine>Loading Jobs…</LoadingLine>;
  return (
    <>
      {failure}
      {children(read.data)}
    </>
  );
}

/** What a write that failed says, where it was asked for. */
export function FailureLine({ children }: { children: ReactNode }) {
  return (
    <p role="alert" className={look.danger}>
      {children}
    </p>
  );
}
