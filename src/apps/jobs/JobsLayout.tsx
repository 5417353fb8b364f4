import { useLayoutEffect } from 'react';
import { Outlet, useLocation } from 'react-router';
import { JobActionsProvider } from './JobActions.tsx';

/** Every screen of Jobs opens at its top, and starts afresh for each record. */
export function JobsLayout() {
  const { pathname } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another path is another screen
  useLayoutEffect(() => {
    window.scrollTo(0, 0);
  }, [pathname]);
  return (
    <JobActionsProvider>
      <Outlet key={pathname} />
    </JobActionsProvider>
  );
}
