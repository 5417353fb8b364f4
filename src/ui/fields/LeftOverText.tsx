import type { SavedForm } from '#/api/useSave.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';

/**
 * Tells that a form of a stored record shows texts from an earlier visit. `FormDialog` does this itself; in
 * any other dialog it goes after the fields.
 */
export const LeftOverText = ({ form: { isLeftOver, discard } }: { form: SavedForm }) =>
  isLeftOver && (
    <Notice tone="info" className={forms.leftOver}>
      What you wrote here is not saved yet.{' '}
      <button type="button" className={forms.linkButton} onClick={discard}>
        Throw it away
      </button>
    </Notice>
  );
