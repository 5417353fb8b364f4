import { Navigate, useLocation } from 'react-router';
import { redirectLegacyPath } from '#/ui/app/legacyPaths.ts';

/** Redirects an old address to its new one, with query, fragment and navigation state. */
export function LegacyRedirect() {
  const { pathname, search, hash, state } = useLocation();
  const target = redirectLegacyPath(pathname);
  return target && <Navigate to={{ pathname: target, search, hash }} state={state} replace />;
}
