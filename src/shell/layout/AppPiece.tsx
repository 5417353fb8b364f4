import { type ReactNode, Suspense } from 'react';
import { useLocation } from 'react-router';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';

interface AppPieceProps {
  /** Should it fail, nothing says so in its place. */
  quiet?: boolean;
  children: ReactNode;
}

/** Around what an app adds to the shell: should it be late, or fail, the rest stands. */
export function AppPiece({ quiet, children }: AppPieceProps) {
  const { pathname } = useLocation();
  return (
    <ErrorBoundary resetKey={pathname} fallback={quiet ? null : undefined}>
      <Suspense>{children}</Suspense>
    </ErrorBoundary>
  );
}
