import { cloneElement, type ReactElement, type ReactNode, useId } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';

export interface FormFieldProps {
  label: ReactNode;
  hint?: ReactNode;
  /** Takes the hint's place. Mark the control itself with `aria-invalid` when its text is wrong. */
  error?: Exclude<ReactNode, boolean>;
  /** Spans every column of its `formRow`. */
  wide?: boolean;
  /** The one control, which gets its id and description from here. */
  children: ReactElement<{ id?: string | undefined; 'aria-describedby'?: string | undefined }>;
}

/**
 * Labels any one control of a form; label and note can hold elements. The control's own `label` is for
 * a text box or select that stands alone, so leave it out here.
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
          // Another element than the hint, so that the error is announced: the focus may not come by.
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
