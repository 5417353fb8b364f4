import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { BrowserRouter } from 'react-router';
import { createQueryCache } from '#/api/queryCache.ts';
import { followOtherWindows, forgetOnUserChange } from '#/api/tokens.ts';
import { PlatformProvider, usePlatform } from '#/platform/PlatformProvider.tsx';
import type { Platform } from '#/platform/platform.ts';
import { useTheme } from '#/ui/theme/theme.ts';
import { AppRoutes } from './routes/AppRoutes.tsx';

/** The root: the platform, the one query cache and the router around every screen. */
export function OstrelApp({ platform }: { platform: Platform }) {
  const [queryCache] = useState(createQueryCache);

  useEffect(() => {
    platform.updates.confirmStarted().catch((error: unknown) => {
      console.error('Could not confirm that the interface has started.', error);
    });
  }, [platform]);
  useEffect(() => followOtherWindows(), []);
  useEffect(() => forgetOnUserChange(() => queryCache.clear()), [queryCache]);

  return (
    <PlatformProvider platform={platform}>
      <WindowSchemeSync />
      <QueryClientProvider client={queryCache}>
        <BrowserRouter>
          <AppRoutes />
        </BrowserRouter>
      </QueryClientProvider>
    </PlatformProvider>
  );
}

function WindowSchemeSync() {
  const { appearance } = usePlatform();
  const { currentThemeId } = useTheme();
  useEffect(() => {
    appearance.setScheme(currentThemeId === 'dark' ? 'dark' : 'light');
  }, [appearance, currentThemeId]);
  return null;
}
