import { errorText } from '#/api/ApiError.ts';
import { type FailingWrites, useDismissFailures, useFailureText } from '#/api/failureView.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { StayingFailure } from './StayingFailure.tsx';

export interface WriteFailureProps {
  /** One write, or several that share the sentence; nothing is shown until one has failed. */
  write?: FailingWrites;
  /** An error from something other than a write. */
  error?: unknown;
  /** The sentence is enough: the server's reason is left out. */
  withoutReason?: boolean;
  className?: string | undefined;
  /** Stays on view until it is dismissed: for a long page, where the failed write may be far away. */
  stays?: boolean | undefined;
  /** The screen's own sentence, used when the server gives no reason: "Could not add money." */
  children: string;
}

/** Shows why a write failed. Render it even without an error, otherwise the shell shows the error. */
export function WriteFailure({
  write = [],
  error,
  withoutReason = false,
  className,
  stays,
  children,
}: WriteFailureProps) {
  const dismissFailures = useDismissFailures(write);
  const writeFailure = useFailureText(write, children);
  const failure = writeFailure ?? (error ? errorText(error, children) : undefined);
  const text = withoutReason ? children : failure;
  if (!failure) return null;
  if (!stays) {
    return (
      <Notice tone="error" className={className}>
        {text}
      </Notice>
    );
  }
  return <StayingFailure onDismiss={dismissFailures}>{text}</StayingFailure>;
}
