import { Navigate, useLocation } from 'react-router';
import { redirectLegacyPath } from '#/ui/app/legacyPaths.ts';

/** Sends an old address to its new place, with query, fragment and navigation state. */
export function LegacyRedirect() {
  const { pathname, search, hash, state } = useLocation();
  const target = redirectLegacyPath(pathname);
  return target && <Navigate to={{ pathname: target, search, hash }} state={state} replace />;
}
