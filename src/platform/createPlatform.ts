import type { DesktopBridge } from './desktopBridge.ts';
import type { Platform } from './platform.ts';
import { createWebPlatform } from './webPlatform.ts';

/** What the shells put on the window before the page's own scripts run. */
interface ShellWindow {
  ostrelDesktop?: DesktopBridge;
  Capacitor?: { isNativePlatform?: () => boolean };
}

/** Chooses the shell around the page; a plain browser loads neither of the other two. */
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
