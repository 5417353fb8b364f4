import { Notice } from '#/ui/kit/Notice.tsx';
import { saveErrorText } from './saveErrorText.ts';

/** Says why a write of Health failed; nothing is drawn while there is no `error`. */
export function SaveFailure({ error, className }: { error: unknown; className?: string }) {
  return error ? (
    <Notice tone="error" className={className}>
      {saveErrorText(error)}
    </Notice>
  ) : null;
}
