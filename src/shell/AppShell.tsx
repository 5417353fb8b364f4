import { Suspense } from 'react';
import { Outlet } from 'react-router';

export function AppShell() {
  return (
    <Suspense>
      <Outlet />
    </Suspense>
  );
}
