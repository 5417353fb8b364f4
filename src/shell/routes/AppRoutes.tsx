/*
 * Builds the route tree for the current address and renders what matches. The first path segment
 * and the registry's apps select the page routes, which are then nested behind the server and
 * session gates, and the pattern that matched is handed down through ScreenContext. The /server
 * page stands outside ServerGate, which redirects there: behind it, the redirect would lead back
 * to the gate and the page would never show.
 */
import { useMemo } from 'react';
import {
  matchRoutes,
  Navigate,
  Outlet,
  type RouteObject,
  useLocation,
  useRoutes,
} from 'react-router';
import type { App } from '#/ui/app/app.ts';
import { legacyRedirects } from '#/ui/app/legacyPaths.ts';
import { lazyComponent, lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { ScreenContext } from '#/ui/page/rooms.ts';
import { HideStartScreen } from '#/ui/start/StartScreen.tsx';
import { useThemeSync } from '#/ui/theme/theme.ts';
import { AppShell } from '../AppShell.tsx';
import { AppsPage } from '../appsPage/AppsPage.tsx';
import { DashboardPage } from '../home/DashboardPage.tsx';
import { useRegistry } from '../registry.ts';
import { CreateAccountPage } from '../signIn/CreateAccountPage.tsx';
import { ServerPage } from '../signIn/ServerPage.tsx';
import { SignInPage } from '../signIn/SignInPage.tsx';
import { VerifyEmailPage } from '../signIn/VerifyEmailPage.tsx';
import { SignInUpdateButton } from '../updates/UpdateButton.tsx';
import { AdminGate, ServerGate, SessionGate } from './gates.tsx';
import { LegacyRedirect } from './LegacyRedirect.tsx';
import { firstSegment, routesUnder } from './routesUnder.ts';

/**
 * The import stays inside the function, so the page's code is loaded only when that function is
 * called, not with this module.
 */
const SearchPage = lazyScreen(async () => (await import('../search/SearchPage.tsx')).SearchPage);
const ProfileSettingsPage = lazyScreen(
  async () => (await import('../profile/ProfileSettingsPage.tsx')).ProfileSettingsPage,
);
const AdminPage = lazyScreen(async () => (await import('../admin/AdminPage.tsx')).AdminPage);
// No link leads to these pages, so they are not prefetched.
const ThemeDemoPage = lazyComponent(
  async () => (await import('../brand/ThemeDemoPage.tsx')).ThemeDemoPage,
);
const BrandPage = lazyComponent(async () => (await import('../brand/BrandPage.tsx')).BrandPage);

export function AppRoutes() {
  const { apps } = useRegistry();
  useThemeSync();
  const { pathname } = useLocation();
  const segment = firstSegment(pathname);
  // The table depends on the segment, not on the whole path, so moving from /profile/a to
  // /profile/b reuses it. For the segment profile, dashboards/:id, apps and search drop out; the
  // index route and * remain, since their first segments are not plain words. Without *, an
  // unknown address would match nothing inside the shell.
  const routes = useMemo(
    () => routesBehindGates(routesUnder(segment, pagesOf(apps))),
    [apps, segment],
  );
  // Joins route patterns, not the address, so /dashboards/1 and /dashboards/2 give the same value.
  // Gates have no path and join as empty strings: behind two gates, / and dashboards/:id become
  // ////dashboards/:id.
  const screen = useMemo(
    () =>
      matchRoutes(routes, pathname)
        ?.map(({ route }) => route.path)
        .join('/'),
    [routes, pathname],
  );
  return <ScreenContext value={screen ?? ''}>{useRoutes(routes)}</ScreenContext>;
}

/** The routes of all screens inside the shell. */
const pagesOf = (apps: readonly App[]): RouteObject[] => [
  { index: true, element: <DashboardPage /> },
  { path: 'dashboards/:id', element: <DashboardPage /> },
  { path: 'apps', element: <AppsPage /> },
  { path: 'search', element: <SearchPage /> },
  { path: 'profile/:section?', element: <ProfileSettingsPage /> },
  { element: <AdminGate />, children: [{ path: 'admin', element: <AdminPage /> }] },
  { path: 'theme-demo', element: <ThemeDemoPage /> },
  { path: 'brand', element: <BrandPage /> },
  ...apps.flatMap((app) => app.routes),
  ...legacyRedirects.map(([old]) => ({
    path: `${old}/*`,
    element: <LegacyRedirect />,
  })),
  { path: '*', element: <Navigate to="/" replace /> },
];

/** The gates in order, with the pages outside the shell. */
const routesBehindGates = (pages: RouteObject[]): RouteObject[] => [
  {
    element: <OutsideTheShell />,
    children: [{ path: '/server', element: <ServerPage /> }],
  },
  {
    element: <ServerGate />,
    children: [
      {
        element: <OutsideTheShell />,
        children: [
          { path: '/login', element: <SignInPage /> },
          { path: '/register', element: <CreateAccountPage /> },
          { path: '/verify-email', element: <VerifyEmailPage /> },
        ],
      },
      {
        element: <SessionGate />,
        children: [
          {
            path: '/',
            element: <AppShell />,
            children: pages,
          },
        ],
      },
    ],
  },
];

function OutsideTheShell() {
  return (
    <HideStartScreen>
      <SignInUpdateButton />
      <Outlet />
    </HideStartScreen>
  );
}
