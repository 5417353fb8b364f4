import { isOutsideLink } from './addresses.ts';
import { createMicrophone } from './microphone.ts';
import type {
  NotificationPermissionState,
  Platform,
  PlatformNavigation,
  PlatformNotifications,
  ServerChoice,
} from './platform.ts';
import { browserStorage } from './safeStorage.ts';
import { probeServer } from './serverAddress.ts';

export function createWebPlatform(): Platform {
  const storage = browserStorage();
  const navigation = createNavigation();
  return {
    info: { shell: 'web', shellVersion: null, bridgeVersion: 0 },
    storage,
    secrets: {
      get: async (key) => storage.local.get(key),
      set: async (key, value) => storage.local.set(key, value),
      remove: async (key) => storage.local.remove(key),
    },
    server: createServerChoice(),
    microphone: createMicrophone("Ostrel can't reach your microphone. Check browser permissions."),
    clipboard: { writeText: async (text) => navigator.clipboard.writeText(text) },
    notifications: createNotifications(navigation.openPath),
    appearance: { setScheme: () => {} },
    updates: {
      download: async () => {},
      apply: async () => window.location.reload(),
      confirmStarted: async () => {},
    },
    appUpdates: null,
    navigation,
    desktop: null,
    timeRecorder: null,
    healthData: null,
    medicineReminders: null,
    appointmentReminders: null,
    healthNudges: null,
    feelingsPhone: null,
    flarePhone: null,
    fileShare: {
      canShare: (file) => canShareFiles() && navigator.canShare({ files: [file] }),
      share: async (file) => {
        if (!canShareFiles()) throw new Error('File sharing is unavailable');
        await navigator.share({ files: [file] });
      },
    },
  };
}

function createServerChoice(): ServerChoice {
  // The page may run in a phone's web view, which then offers its own way to change the server.
  const host = () => (window as { ostrelHost?: HostChannel }).ostrelHost;
  return {
    selectable: false,
    current: () => '',
    check: (address) => probeServer(address),
    select: async () => {
      throw new Error('The browser uses the server that served the page.');
    },
    get askShellToChange() {
      const channel = host();
      return (
        channel && (() => channel.postMessage(JSON.stringify({ type: 'ostrel:change-server' })))
      );
    },
  };
}

interface HostChannel {
  postMessage(message: string): void;
}

function createNavigation(): PlatformNavigation & { openPath(path: string): void } {
  const listeners = new Set<(path: string) => void>();
  return {
    openExternal: (address) => {
      if (isOutsideLink(address)) window.open(address, '_blank', 'noopener,noreferrer');
    },
    onOpenPath: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    openPath: (path) => {
      for (const listener of [...listeners]) listener(path);
    },
  };
}

function createNotifications(openPath: (path: string) => void): PlatformNotifications {
  const state = (): NotificationPermissionState => {
    if (!('Notification' in window)) return 'unavailable';
    return Notification.permission === 'default' ? 'prompt' : Notification.permission;
  };
  return {
    permission: async () => state(),
    request: async () => {
      if (state() !== 'unavailable') await Notification.requestPermission();
      return state();
    },
    show: async ({ id, title, body, path }) => {
      if (state() !== 'granted') return;
      const notification = new Notification(title, { body, tag: id });
      notification.onclick = () => {
        window.focus();
        notification.close();
        if (path) openPath(path);
      };
    },
  };
}

const canShareFiles = () => 'share' in navigator && 'canShare' in navigator;
