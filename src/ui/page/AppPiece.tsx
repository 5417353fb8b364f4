import { type ComponentType, type ReactNode, Suspense } from 'react';
import { useLocation } from 'react-router';
import { ErrorBoundary } from './ErrorBoundary.tsx';

interface AppPieceProps {
  /** Shows nothing in its place if it fails. */
  quiet?: boolean;
  /** Shown in its place while it loads. */
  waiting?: ReactNode;
  children: ReactNode;
}

/** Wraps what loads by itself, as the components that apps add, so that its loading or failure affects nothing else. */
export function AppPiece({ quiet = false, waiting, children }: AppPieceProps) {
  const { pathname } = useLocation();
  return (
    <ErrorBoundary resetKey={pathname} fallback={quiet ? null : undefined}>
      <Suspense fallback={waiting}>{children}</Suspense>
    </ErrorBoundary>
  );
}

interface AppPiecesProps {
  pieces: readonly ComponentType[];
  quiet?: boolean;
}

/** All components that the apps add to one place, each wrapped separately. */
export function AppPieces({ pieces, quiet = false }: AppPiecesProps) {
  return pieces.map((Piece, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes.
    <AppPiece key={index} quiet={quiet}>
      <Piece />
    </AppPiece>
  ));
}
