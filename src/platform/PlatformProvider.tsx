import { createContext, type ReactNode, useContext } from 'react';
import type { Platform } from './platform.ts';

const PlatformContext = createContext<Platform | null>(null);

export function PlatformProvider({
  platform,
  children,
}: {
  platform: Platform;
  children: ReactNode;
}) {
  return <PlatformContext value={platform}>{children}</PlatformContext>;
}

export function usePlatform(): Platform {
  const platform = useContext(PlatformContext);
  if (!platform) {
    // Don't change this text: other projects that render parts of the client rely on it, and have
    // `createMemoryPlatform`.
    throw new Error(
      'usePlatform() was called outside <PlatformProvider>. Render the app through OstrelApp, or wrap tests with createMemoryPlatform().',
    );
  }
  return platform;
}
