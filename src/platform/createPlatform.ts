import type { DesktopBridge } from './desktopBridge.ts';
import type { Platform } from './platform.ts';
import { createWebPlatform } from './webPlatform.ts';

/** Set by the shells before the page's own scripts run. */
interface ShellWindow {
  ostrelDesktop?: DesktopBridge;
  Capacitor?: { isNativePlatform?: () => boolean };
}

/** Detects the shell around the page; a plain browser loads the code of neither of the other two. */
export async function createPlatform(): Promise<Platform> {
  const { ostrelDesktop, Capacitor } = window as ShellWindow;
  if (ostrelDesktop) {
    const { createDesktopPlatform } = await import('./desktopPlatform.ts');
    return createDesktopPlatform(ostrelDesktop);
  }
  if (Capacitor?.isNativePlatform?.()) {
    const { createAndroidPlatform } = await import('./androidPlatform.ts');
    return createAndroidPlatform();
  }
  return createWebPlatform();
}
