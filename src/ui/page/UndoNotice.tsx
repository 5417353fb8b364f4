import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { type FailingSave, useDismissFailures, useFailureText } from '#/api/failureView.ts';
import type { BusySave, Work } from '#/api/waiting.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './UndoNotice.module.css';

export interface UndoNoticeProps {
  /** What was done: "Transaction removed". */
  children: ReactNode;
  /** Without it, the notice only informs. */
  onUndo?: (() => void) | undefined;
  /** The saving that "Undo" sends. */
  saving?: FailingSave & BusySave;
  /** The undo is in progress, if it is more than a save. */
  pending?: Work;
  /** The last attempt to undo failed. */
  failed?: boolean;
  failureText?: string;
  dismissLabel?: string;
  canDismiss?: boolean;
  /** At the bottom of the window, wherever it is rendered. Otherwise it is placed below its list. */
  floating?: boolean;
  onDismiss: () => void;
}

/** Offers to undo the last action. It stays until it is used or dismissed, so there is no hurry. */
export function UndoNotice({
  children,
  onUndo,
  saving,
  pending = saving,
  failed = false,
  failureText = 'Could not undo. Try again.',
  dismissLabel = 'Dismiss',
  canDismiss = true,
  floating = false,
  onDismiss,
}: UndoNoticeProps) {
  const dismissFailures = useDismissFailures(saving ?? []);
  const dismiss = () => {
    dismissFailures();
    onDismiss();
  };
  const failure = useFailureText(saving ?? [], failureText) ?? (failed && failureText);
  return (
    <div
      ref={onUndo && takeLostFocus}
      tabIndex={-1}
      className={classes(styles.notice, floating && styles.floating)}
      role="status"
    >
      <span className={styles.text}>{children}</span>
      {onUndo && (
        <Button size="sm" variant="ghost" loading={pending} onClick={onUndo}>
          Undo
        </Button>
      )}
      <IconButton label={dismissLabel} disabled={!canDismiss} onClick={dismiss}>
        <X size={16} aria-hidden="true" />
      </IconButton>
      {failure && (
        <span role="alert" className={styles.failure}>
          {failure}
        </span>
      )}
    </div>
  );
}

/** If the removed element had the focus, the keyboard continues at "Undo", not from the top of the page. */
function takeLostFocus(notice: HTMLElement | null): void {
  if (document.activeElement === document.body) notice?.focus({ preventScroll: true });
}
