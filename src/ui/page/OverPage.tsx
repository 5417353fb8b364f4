import { type ReactNode, Suspense } from 'react';
import { createPortal } from 'react-dom';
import { Button } from '#/ui/kit/Button.tsx';
import { ErrorBoundary } from './ErrorBoundary.tsx';
import { Failure } from './Failure.tsx';
import styles from './OverPage.module.css';

interface OverPageProps {
  onClose: () => void;
  /** Shown until the children have loaded. */
  waiting?: ReactNode;
  children: ReactNode;
}

/** Wraps what a press opens above the page: if it fails to load or to render, the page stays. */
export function OverPage({ onClose, waiting, children }: OverPageProps) {
  return (
    <ErrorBoundary fallback={<FailureOverPage onClose={onClose} />}>
      <Suspense fallback={waiting}>{children}</Suspense>
    </ErrorBoundary>
  );
}

/**
 * Shown where the dialog would have been, not in the row or the heading that opened it. Some browsers never ask
 * again for code that they could not fetch, until the page is loaded anew.
 */
function FailureOverPage({ onClose }: Pick<OverPageProps, 'onClose'>) {
  return createPortal(
    <div className={styles.failure}>
      <Failure action={{ label: 'Close', run: onClose }}>
        This part could not be shown.{' '}
        <Button variant="ghost" size="sm" onClick={() => window.location.reload()}>
          Reload
        </Button>
      </Failure>
    </div>,
    document.body,
  );
}
