import { Notice } from '#/ui/kit/Notice.tsx';
import { medicineErrorText } from './medicineErrorText.ts';

/** Why a page's last change was not saved. */
export function ChangeFailure({ error }: { error: unknown }) {
  return error ? (
    <Notice ref={bringIntoView} tone="error">
      {medicineErrorText(error)}
    </Notice>
  ) : null;
}

/** What failed may have been pressed at the other end of the page. */
function bringIntoView(notice: HTMLElement | null) {
  notice?.scrollIntoView({ block: 'nearest' });
}
