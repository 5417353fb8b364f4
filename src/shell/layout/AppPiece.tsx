import { type ComponentType, type ReactNode, Suspense } from 'react';
import { useLocation } from 'react-router';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';

interface AppPieceProps {
  /** Should it fail, nothing says so in its place. */
  quiet?: boolean;
  children: ReactNode;
}

/** Around what an app adds to the shell: should it be late, or fail, the rest stands. */
export function AppPiece({ quiet = false, children }: AppPieceProps) {
  const { pathname } = useLocation();
  return (
    <ErrorBoundary resetKey={pathname} fallback={quiet ? null : undefined}>
      <Suspense>{children}</Suspense>
    </ErrorBoundary>
  );
}

interface AppPiecesProps {
  pieces: readonly ComponentType[];
  quiet?: boolean;
}

/** All that the apps add to one place, each piece by itself. */
export function AppPieces({ pieces, quiet = false }: AppPiecesProps) {
  return pieces.map((Piece, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a place's pieces are always the same.
    <AppPiece key={index} quiet={quiet}>
      <Piece />
    </AppPiece>
  ));
}
