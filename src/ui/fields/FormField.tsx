import { cloneElement, type ReactElement, type ReactNode, useId } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';

export interface FormFieldProps {
  label: ReactNode;
  hint?: ReactNode;
  /** Replaces the hint. If the control's text is wrong, also set `aria-invalid` on it. */
  error?: Exclude<ReactNode, boolean>;
  /** Spans all columns of its `formRow`. */
  wide?: boolean;
  /** A single control, which gets its id and description from here. */
  children: ReactElement<{ id?: string | undefined; 'aria-describedby'?: string | undefined }>;
}

/**
 * Labels a form control of any kind; label and hint can contain elements. The control's own `label`
 * prop is for text inputs and selects used without a `FormField`, so omit it here.
 */
export function FormField({ label, hint, error, wide = false, children }: FormFieldProps) {
  const id = useId();
  const noteId = `${id}-note`;
  const note = error ?? hint;
  return (
    <div className={classes(forms.fieldBox, wide && forms.fieldWide)}>
      <label htmlFor={id}>{label}</label>
      {cloneElement(children, { id, 'aria-describedby': note ? noteId : undefined })}
      {note && (
        <span
          // A separate element from the hint, so that the error is announced even without the focus.
          key={error ? 'error' : 'hint'}
          id={noteId}
          role={error ? 'alert' : undefined}
          className={error ? forms.fieldError : forms.fieldHint}
        >
          {note}
        </span>
      )}
    </div>
  );
}
