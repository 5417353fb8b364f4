/*
 * Renders an error notice whose text shares a line with its buttons. It keeps no state of its own,
 * so pressing Dismiss only calls `onDismiss`, and the notice goes away once the parent stops
 * rendering it.
 */
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './StayingFailure.module.css';

interface StayingFailureProps {
  /**
   * Without it there is no Retry button, as when `SaveFailure` renders this with `onDismiss`
   * alone.
   */
  onRetry?: () => void;
  onDismiss: () => void;
  children: ReactNode;
}

/** Says what failed on a long page. It stays on view, and so it can be closed. */
export function StayingFailure({ onRetry, onDismiss, children }: StayingFailureProps) {
  return (
    <Notice tone="error" className={styles.notice}>
      <div className={styles.line}>
        <span className={styles.text}>{children}</span>
        {onRetry && (
          <Button variant="ghost" size="sm" onClick={onRetry}>
            Retry
          </Button>
        )}
        <IconButton label="Dismiss" onClick={onDismiss}>
          <X size={16} aria-hidden="true" />
        </IconButton>
      </div>
    </Notice>
  );
}
