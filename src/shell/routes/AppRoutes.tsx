import { Navigate, Outlet, type RouteObject, useRoutes } from 'react-router';
import { HideStartScreen } from '#/ui/start/StartScreen.tsx';
import { useThemeSync } from '#/ui/theme/theme.ts';
import { AppShell } from '../AppShell.tsx';
import { apps } from '../apps.ts';
import { CreateAccountPage } from '../signIn/CreateAccountPage.tsx';
import { SignInPage } from '../signIn/SignInPage.tsx';
import { VerifyEmailPage } from '../signIn/VerifyEmailPage.tsx';
import { ServerGate, SessionGate } from './gates.tsx';
import { LegacyRedirect, legacyRedirects } from './legacyRedirects.tsx';

/** The one table from a path to its screen, behind the gates in their order. */
const routeTable: RouteObject[] = [
  {
    element: <ServerGate />,
    children: [
      {
        element: (
          <HideStartScreen>
            <Outlet />
          </HideStartScreen>
        ),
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
            children: [
              ...apps.flatMap((app) => app.routes),
              ...legacyRedirects.map(([old]) => ({
                path: `${old}/*`,
                element: <LegacyRedirect />,
              })),
              { path: '*', element: <Navigate to="/" replace /> },
            ],
          },
        ],
      },
    ],
  },
];

export function AppRoutes() {
  useThemeSync();
  return useRoutes(routeTable);
}
