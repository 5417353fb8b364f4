import type { MouseEvent } from 'react';
import type { SavedForm } from '#/api/useSave.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';

/**
 * Tells that a form of a stored record shows texts from an earlier visit. `FormDialog` does this itself; in
 * any other dialog it goes after the fields.
 */
export function LeftOverText({ form: { isLeftOver, discard } }: { form: SavedForm }) {
  const throwAway = ({ currentTarget }: MouseEvent<HTMLButtonElement>) => {
    discard();
    if (hasTouchScreen()) return;
    currentTarget.closest(':has(textarea)')?.querySelector('textarea')?.focus();
  };
  return (
    isLeftOver && (
      <Notice tone="info" className={forms.leftOver}>
        What you wrote here is not saved yet.{' '}
        <button type="button" className={forms.linkButton} onClick={throwAway}>
          Throw it away
        </button>
      </Notice>
    )
  );
}
