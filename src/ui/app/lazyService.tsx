import type { ComponentType } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { Platform } from '#/platform/platform.ts';
import { lazyComponent } from '#/ui/page/lazyScreen.tsx';

/** A service or a settings row that is loaded and rendered only in a shell with this member. */
export function lazyService(needs: keyof Platform, load: () => Promise<ComponentType>) {
  const Service = lazyComponent(load);
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each service, as lazy is.
  return function LazyService() {
    return usePlatform()[needs] ? <Service /> : null;
  };
}
