import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './UndoNotice.module.css';

export interface UndoNoticeProps {
  /** What was done: "Transaction removed". */
  children: ReactNode;
  onUndo: () => void;
  /** The undoing is under way. */
  pending: boolean;
  /** The last try to undo it failed. */
  failed: boolean;
  onDismiss: () => void;
}

/** Offers the way back from what was just done. It stays until it is used: there is no hurry. */
export function UndoNotice({ children, onUndo, pending, failed, onDismiss }: UndoNoticeProps) {
  return (
    <div ref={takeLostFocus} tabIndex={-1} className={styles.notice} role="status">
      <span>{children}</span>
      <Button size="sm" variant="ghost" loading={pending} onClick={onUndo}>
        Undo
      </Button>
      <IconButton label="Dismiss" onClick={onDismiss}>
        <X size={16} aria-hidden="true" />
      </IconButton>
      {failed && (
        <span role="alert" className={styles.failure}>
          Could not undo. Try again.
        </span>
      )}
    </div>
  );
}

/** What had the focus may be what was removed: the keyboard goes on from here, not from the page's top. */
function takeLostFocus(notice: HTMLElement | null): void {
  if (document.activeElement === document.body) notice?.focus({ preventScroll: true });
}
