import {
  type ComponentPropsWithRef,
  cloneElement,
  isValidElement,
  type MouseEvent,
  type ReactElement,
} from 'react';
import { useIsBusy, type Work } from '#/api/waiting.ts';
import styles from './Button.module.css';
import { classes } from './classes.ts';

export type ButtonVariant = 'primary' | 'secondary' | 'danger' | 'ghost' | 'link';

export interface ButtonProps extends ComponentPropsWithRef<'button'> {
  /** Use this instead of `disabled` where its own press may disable the button: it keeps the focus. */
  'aria-disabled'?: boolean | undefined;
  variant?: ButtonVariant;
  size?: 'sm' | 'md' | 'lg';
  /** Its work; while it is in progress, a wait text replaces the label. */
  loading?: Work;
  /** Its work; the label stays. */
  busy?: Work;
  fullWidth?: boolean;
  /** Applies the button's look and behaviour to its only child, such as a link. */
  asChild?: boolean;
}

export function Button({
  variant = 'primary',
  size = 'md',
  disabled = false,
  loading,
  busy,
  fullWidth = false,
  asChild = false,
  type = 'button',
  className,
  children,
  'aria-disabled': isBlocked = false,
  ...rest
}: ButtonProps) {
  const isWorking = useIsBusy(loading, busy);
  const look = classes(
    styles.button,
    styles[variant],
    styles[size],
    fullWidth && styles.fullWidth,
    className,
  );
  if (asChild && isValidElement(children)) {
    const child = children as ReactElement<{ className?: string }>;
    return cloneElement(child, { ...rest, className: classes(look, child.props.className) });
  }
  return (
    <button
      {...rest}
      type={type}
      className={look}
      disabled={disabled}
      // Not `disabled`, so that the button still has the focus when the work is done.
      aria-disabled={isWorking || isBlocked || undefined}
      aria-busy={isWorking || undefined}
      {...((isWorking || isBlocked) && { onClick: ignorePress })}
    >
      {loading && isWorking ? (
        <>
          <span className={styles.hiddenLabel}>{children}</span>
          <span className={styles.busy}>
            <span>Loading...</span>
          </span>
        </>
      ) : (
        children
      )}
    </button>
  );
}

/** Also prevents the form from being submitted again. */
function ignorePress(event: MouseEvent): void {
  event.preventDefault();
}
