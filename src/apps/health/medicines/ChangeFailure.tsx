import { Notice } from '#/ui/kit/Notice.tsx';
import { bringIntoView } from '#/ui/kit/whenDrawn.ts';
import { medicineErrorText } from './medicineErrorText.ts';

/** Why a page's last change was not saved. */
export function ChangeFailure({ error }: { error: unknown }) {
  return error ? (
    <Notice ref={bringIntoView} tone="error">
      {medicineErrorText(error)}
    </Notice>
  ) : null;
}
