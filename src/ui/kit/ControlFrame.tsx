import { type ReactNode, useId } from 'react';
import styles from './ControlFrame.module.css';

interface ControlFrameProps {
  id: string;
  label?: string | undefined;
  helperText?: string | undefined;
  errorMessage?: string | undefined;
  children: ReactNode;
}

/** The label above and the note below a text box or a select. */
export function ControlFrame({ id, label, helperText, errorMessage, children }: ControlFrameProps) {
  return (
    <div className={styles.frame}>
      {label && (
        <label className={styles.label} htmlFor={id}>
          {label}
        </label>
      )}
      {children}
      {errorMessage ? (
        // A separate element from the helper text, so that it is announced even without the focus.
        <span key="error" id={`${id}-note`} role="alert" className={styles.error}>
          {errorMessage}
        </span>
      ) : (
        helperText && (
          <span id={`${id}-note`} className={styles.helper}>
            {helperText}
          </span>
        )
      )}
    </div>
  );
}

/** The ids and states of a framed control, so that its label, note and error are announced. */
export function useFramedControl(input: {
  id?: string | undefined;
  error: boolean;
  helperText?: string | undefined;
  errorMessage?: string | undefined;
}) {
  const ownId = useId();
  const id = input.id ?? ownId;
  const invalid = input.error || Boolean(input.errorMessage);
  const hasNote = Boolean(input.errorMessage || input.helperText);
  return {
    id,
    attributes: {
      id,
      ...(invalid && { 'aria-invalid': true }),
      ...(hasNote && { 'aria-describedby': `${id}-note` }),
    },
  };
}
