import { type ReactNode, Suspense } from 'react';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import styles from './OverPage.module.css';

interface OverPageProps {
  onClose: () => void;
  /** Is drawn until the children have been fetched. */
  waiting?: ReactNode;
  children: ReactNode;
}

/** Around what a press opens over the page: should it fail, also to be fetched, the page stays. */
export function OverPage({ onClose, waiting, children }: OverPageProps) {
  const failure = (
    <div className={styles.failure}>
      <Failure action={{ label: 'Close', run: onClose }}>This part could not be shown.</Failure>
    </div>
  );
  return (
    <ErrorBoundary fallback={failure}>
      <Suspense fallback={waiting}>{children}</Suspense>
    </ErrorBoundary>
  );
}
