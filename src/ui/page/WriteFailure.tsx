import { errorText } from '#/api/ApiError.ts';
import { Notice } from '#/ui/kit/Notice.tsx';

export interface WriteFailureProps {
  /** The `error` of a write; nothing is drawn while there is none. */
  error: unknown;
  className?: string | undefined;
  /** For one that stands above a long list, far from the row whose write failed. */
  comesIntoView?: boolean;
  /** The screen's own sentence, for when the server gives no reason: "Could not add money." */
  children: string;
}

/** Says why a write failed. */
export function WriteFailure({ error, className, comesIntoView, children }: WriteFailureProps) {
  return error ? (
    <Notice tone="error" className={className} ref={comesIntoView ? bringIntoView : undefined}>
      {errorText(error, children)}
    </Notice>
  ) : null;
}

function bringIntoView(notice: HTMLElement | null): void {
  notice?.scrollIntoView({ block: 'center' });
}
