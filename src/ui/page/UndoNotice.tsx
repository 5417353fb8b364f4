import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { type FailingWrite, useFailureText } from '#/api/failureView.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './UndoNotice.module.css';

export interface UndoNoticeProps {
  /** What was done: "Transaction removed". */
  children: ReactNode;
  /** Without it, the notice only tells. */
  onUndo?: (() => void) | undefined;
  /** What "Undo" sends. */
  write?: FailingWrite & { isPending: boolean };
  /** The undoing is under way, where it is more than a write. */
  pending?: boolean;
  /** The last try to undo it failed. */
  failed?: boolean;
  failureText?: string;
  dismissLabel?: string;
  canDismiss?: boolean;
  /** At the window's bottom, wherever it is drawn. Otherwise it follows its list. */
  floating?: boolean;
  onDismiss: () => void;
}

/** Offers the way back from what was just done. It stays until it is used: there is no hurry. */
export function UndoNotice({
  children,
  onUndo,
  write,
  pending = write?.isPending ?? false,
  failed = false,
  failureText = 'Could not undo. Try again.',
  dismissLabel = 'Dismiss',
  canDismiss = true,
  floating = false,
  onDismiss,
}: UndoNoticeProps) {
  const failure = useFailureText(write ?? [], failureText) ?? (failed && failureText);
  return (
    <div
      ref={takeLostFocus}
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
      <IconButton label={dismissLabel} disabled={!canDismiss} onClick={onDismiss}>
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

/** What had the focus may be what was removed: the keyboard goes on from here, not from the page's top. */
function takeLostFocus(notice: HTMLElement | null): void {
  if (document.activeElement === document.body) notice?.focus({ preventScroll: true });
}
