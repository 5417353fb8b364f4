import type { ReactNode } from 'react';
import { ApiError, isHopeless } from '#/api/ApiError.ts';
import { type FailingSaves, useFailureText } from '#/api/failureView.ts';
import { factsOf, useSaves } from '#/api/saves.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import look from './jobs.module.css';

interface JobsLoadStateProps<Data> {
  read: {
    data: Data | undefined;
    isError: boolean;
    error: unknown;
    isFetching: boolean;
    refetch: () => unknown;
  };
  children: (data: Data) => ReactNode;
}

/** Shown until a query has data. If a refetch fails, the data stays as it is. */
export function JobsLoadState<Data>({ read, children }: JobsLoadStateProps<Data>) {
  const isGone = isHopeless(read.error);
  const failure = read.isError && !read.isFetching && (
    <ReadFailure
      isFirst={read.data === undefined}
      action={!isGone && { label: 'Retry', run: () => read.refetch() }}
    >
      Could not load Jobs.{isGone && ' This no longer exists.'}
    </ReadFailure>
  );
  if (read.data === undefined) return failure || <LoadingLine>Loading Jobs…</LoadingLine>;
  return (
    <>
      {failure}
      {children(read.data)}
    </>
  );
}

/** An error message next to the control that caused it. */
export function FailureLine({ children }: { children: ReactNode }) {
  return (
    <p role="alert" className={look.danger}>
      {children}
    </p>
  );
}

interface RecordFailureLineProps {
  record: { name: string };
  children: string;
}

/** The same while any change of a stored record has failed. Its field says more. */
export function RecordFailureLine({ record, children }: RecordFailureLineProps) {
  const failed = useSaves(
    (save) => save.state.status === 'error' && factsOf(save).source.startsWith(record.name),
  );
  return failed.length > 0 && <FailureLine>{children}</FailureLine>;
}

/**
 * The same for a save that was refused; what this device itself has found out is said in its own words.
 * Keep it mounted: while it isn't, the shell reports failures instead.
 */
export function SaveFailureLine({ saving, children }: { saving: FailingSaves; children: string }) {
  const reason = useFailureText(saving, children);
  const isRefused = [saving].flat().some(({ error }) => error instanceof ApiError);
  return reason && <FailureLine>{isRefused ? children : reason}</FailureLine>;
}
