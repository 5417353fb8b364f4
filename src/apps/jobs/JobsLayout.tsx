import { useLayoutEffect } from 'react';
import { Outlet, useLocation } from 'react-router';
import { JobActionsProvider } from './JobActions.tsx';

/** Scrolls each screen of Jobs to the top, and remounts it for each record. */
export function JobsLayout() {
  const { pathname } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each path is a different screen
  useLayoutEffect(() => {
    window.scrollTo(0, 0);
  }, [pathname]);
  return (
    <JobActionsProvider>
      <Outlet key={pathname} />
    </JobActionsProvider>
  );
}
