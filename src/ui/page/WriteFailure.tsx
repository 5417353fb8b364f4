import { errorText } from '#/api/ApiError.ts';
import { type FailingWrites, useFailureText } from '#/api/failureView.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { bringOnView } from '#/ui/kit/whenDrawn.ts';

export interface WriteFailureProps {
  /** One write, or several that share the sentence; nothing is shown until one has failed. */
  write?: FailingWrites;
  /** An error from something other than a write. */
  error?: unknown;
  /** The sentence is enough: the server's reason is left out. */
  withoutReason?: boolean;
  className?: string | undefined;
  /** Scrolls into view: for one above a long list, far from the row whose write failed. */
  comesIntoView?: boolean;
  /** The screen's own sentence, used when the server gives no reason: "Could not add money." */
  children: string;
}

/** Shows why a write failed. Render it even without an error, otherwise the shell shows the error. */
export function WriteFailure({
  write = [],
  error,
  withoutReason = false,
  className,
  comesIntoView,
  children,
}: WriteFailureProps) {
  const writeFailure = useFailureText(write, children);
  const failure = writeFailure ?? (error ? errorText(error, children) : undefined);
  return failure ? (
    <Notice tone="error" className={className} ref={comesIntoView ? bringOnView : undefined}>
      {withoutReason ? children : failure}
    </Notice>
  ) : null;
}
