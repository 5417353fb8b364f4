import { errorText } from '#/api/ApiError.ts';
import { type FailingWrites, useFailureText } from '#/api/failureView.ts';
import { Notice } from '#/ui/kit/Notice.tsx';

export interface WriteFailureProps {
  /** One write or several that the same sentence fits; nothing is drawn until one has failed. */
  write?: FailingWrites;
  /** The failure of something else. */
  error?: unknown;
  /** The sentence says it all: the server's reason is left out. */
  withoutReason?: boolean;
  className?: string | undefined;
  /** For one that stands above a long list, far from the row whose write failed. */
  comesIntoView?: boolean;
  /** The screen's own sentence, for when the server gives no reason: "Could not add money." */
  children: string;
}

/** Says why a write failed. Draw it also while there is no failure: without it the shell says it. */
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
    <Notice tone="error" className={className} ref={comesIntoView ? bringIntoView : undefined}>
      {withoutReason ? children : failure}
    </Notice>
  ) : null;
}

function bringIntoView(notice: HTMLElement | null): void {
  notice?.scrollIntoView({ block: 'center' });
}
