import { errorText } from '#/api/ApiError.ts';
import { type FailingSaves, useDismissFailures, useFailureText } from '#/api/failureView.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Failure } from './Failure.tsx';
import { StayingFailure } from './StayingFailure.tsx';

export interface SaveFailureProps {
  /** One saving, or several that share the sentence; nothing is shown until one has failed. */
  saving?: FailingSaves;
  /** An error from something other than a save. */
  error?: unknown;
  /** The sentence is enough: the server's reason is left out. */
  withoutReason?: boolean;
  className?: string | undefined;
  /** Stays on view until it is dismissed: for a long page, where the failed saving may be far away. */
  stays?: boolean | undefined;
  /** For what is drawn at the press, and so is as it was before by now: its "Retry". */
  again?: (() => void) | undefined;
  /** The screen's own sentence, used when the server gives no reason: "Could not add money." */
  children: string;
}

/** Shows why a save failed. Render it even without an error, otherwise the shell shows the error. */
export function SaveFailure({
  saving = [],
  error,
  withoutReason = false,
  className,
  stays,
  again,
  children,
}: SaveFailureProps) {
  const dismissFailures = useDismissFailures(saving);
  const saveFailure = useFailureText(saving, children);
  const failure = saveFailure ?? (error ? errorText(error, children) : undefined);
  const text = withoutReason ? children : failure;
  if (!failure) return null;
  if (again) return <Failure action={{ label: 'Retry', run: again }}>{text}</Failure>;
  if (!stays) {
    return (
      <Notice tone="error" className={className}>
        {text}
      </Notice>
    );
  }
  return <StayingFailure onDismiss={dismissFailures}>{text}</StayingFailure>;
}
