import type { ReactNode } from 'react';
import { type FailingSaves, useFailureText } from '#/api/failureView.ts';
import { factsOf, useSaves } from '#/api/saves.ts';
import { Loaded, type LoadedProps } from '#/ui/page/Loaded.tsx';
import look from './jobs.module.css';

/** `Loaded` with the texts shared by all of Jobs. */
export const JobsLoadState = <Read extends LoadedProps['read']>(
  props: Pick<LoadedProps<Read>, 'read' | 'room' | 'guess' | 'children'>,
) => <Loaded {...props} loading="Loading Jobs…" failed="Could not load Jobs." canRetry="Retry" />;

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

/** The same for a save. Keep it mounted: while it isn't, the shell reports failures instead. */
export function SaveFailureLine({ saving, children }: { saving: FailingSaves; children: string }) {
  const reason = useFailureText(saving, children);
  return reason && <FailureLine>{reason}</FailureLine>;
}
