/*
 * Creates the objects that live as long as the app, namely the query cache and the registry, and
 * hands them down through nested providers. Effects at the root connect the cache and the tokens
 * to events outside React, and report to the platform that the interface is up.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { createQueryCache, readWhenBack } from '#/api/queryCache.ts';
import { followOtherWindows, forgetOnUserChange } from '#/api/tokens.ts';
import { PlatformProvider, usePlatform } from '#/platform/PlatformProvider.tsx';
import type { Platform } from '#/platform/platform.ts';
import type { App } from '#/ui/app/app.ts';
import { KnownAppsContext } from '#/ui/app/knownApps.ts';
import { PageRouter } from '#/ui/frame/PageRouter.tsx';
import { useTheme } from '#/ui/theme/theme.ts';
import { builtInApps } from './apps.ts';
import { createRegistry, RegistryContext } from './registry.ts';
import { AppRoutes } from './routes/AppRoutes.tsx';
import { UpdateProvider } from './updates/UpdateProvider.tsx';

interface OstrelAppProps {
  platform: Platform;
  apps?: readonly App[];
}

/** The root component: provides the platform, the apps, the query cache and the router to every screen. */
export function OstrelApp({ platform, apps = builtInApps }: OstrelAppProps) {
  // The function itself is passed, so React calls it for the first render and keeps the result. A
  // cache made in the body would be lost on each render.
  const [queryCache] = useState(createQueryCache);
  // A new array of apps means a new registry, even with equal contents, so callers should pass a
  // stable one. The default is a module constant.
  const registry = useMemo(() => createRegistry(apps), [apps]);

  useEffect(() => {
    // Effects run after the tree has been committed, so a render that throws before then confirms
    // nothing. A failure here is logged and the app carries on.
    platform.updates.confirmStarted().catch((error: unknown) => {
      console.error('Could not confirm that the interface has started.', error);
    });
  }, [platform]);
  // This effect and the next two return what the call returns, which React takes as the cleanup.
  // Adding braces without a `return` would drop it.
  useEffect(() => followOtherWindows(), []);
  useEffect(() => readWhenBack(queryCache), [queryCache]);
  useEffect(() => forgetOnUserChange(() => queryCache.clear()), [queryCache]);

  return (
    <PlatformProvider platform={platform}>
      <WindowSchemeSync />
      <QueryClientProvider client={queryCache}>
        <RegistryContext value={registry}>
          <KnownAppsContext value={registry}>
            <PageRouter>
              <UpdateProvider>
                <AppRoutes />
              </UpdateProvider>
            </PageRouter>
          </KnownAppsContext>
        </RegistryContext>
      </QueryClientProvider>
    </PlatformProvider>
  );
}

/**
 * Its own component because it needs the platform context, which the root provides and so cannot
 * read, and so that a change of theme does not render the root again.
 */
function WindowSchemeSync() {
  const { appearance } = usePlatform();
  const { currentThemeId } = useTheme();
  useEffect(() => {
    // Any theme other than "dark" counts as light.
    appearance.setScheme(currentThemeId === 'dark' ? 'dark' : 'light');
  }, [appearance, currentThemeId]);
  return null;
}
