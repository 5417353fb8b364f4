import { errorText } from '#/api/ApiError.ts';
import { Notice } from '#/ui/kit/Notice.tsx';

export interface WriteFailureProps {
  /** The `error` of a write; nothing is drawn while there is none. */
  error: unknown;
  className?: string | undefined;
  /** The screen's own sentence, for when the server gives no reason: "Could not add money." */
  children: string;
}

/** Says why a write failed. */
export function WriteFailure({ error, className, children }: WriteFailureProps) {
  return error ? (
    <Notice tone="error" className={className}>
      {errorText(error, children)}
    </Notice>
  ) : null;
}
