import type { ReactNode } from 'react';
import { type FailingWrites, useFailureText } from '#/api/failureView.ts';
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

/** Says that something failed, where it was asked for. */
export function FailureLine({ children }: { children: ReactNode }) {
  return (
    <p role="alert" className={look.danger}>
      {children}
    </p>
  );
}

/** The same of a write. Draw it also while there is no failure: without it the shell says it. */
export function WriteFailureLine({ write, children }: { write: FailingWrites; children: string }) {
  return useFailureText(write, children) && <FailureLine>{children}</FailureLine>;
}
