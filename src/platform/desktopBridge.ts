import type { PlatformNotification, ShellManifest, TrayTimer } from './platform.ts';
import type {
  RecorderCheck,
  RecorderLink,
  RecorderProgress,
  RecorderSetup,
} from './timeRecorder.ts';

/** The desktop shell provides this object as `window.ostrelDesktop`. */
export interface DesktopBridge {
  invoke<Channel extends keyof DesktopChannels>(
    channel: Channel,
    ...sent: Parameters<DesktopChannels[Channel]>
  ): Promise<ReturnType<DesktopChannels[Channel]>>;
  on<Event extends keyof DesktopEvents>(
    event: Event,
    listener: (value: DesktopEvents[Event]) => void,
  ): () => void;
}

/** The calls to the desktop shell, with their parameters and results. */
export interface DesktopChannels {
  'info:get': () => DesktopDescription;
  'server:get': () => string | null;
  'server:check': (address: string) => { origin?: string; error?: string };
  'server:set': (origin: string) => void;
  'secrets:get': (key: string) => string | null;
  'secrets:set': (key: string, value: string) => void;
  'secrets:remove': (key: string) => void;
  'clipboard:write': (text: string) => void;
  'notifications:show': (notification: PlatformNotification) => void;
  'appearance:set': (scheme: 'dark' | 'light') => void;
  'updates:download': (manifest: ShellManifest) => void;
  'updates:apply': () => void;
  'updates:discard': () => void;
  'updates:confirm': () => void;
  'app-update:prepare': () => string | null;
  'app-update:install': () => { error: string } | null | undefined;
  'external:open': (address: string) => void;
  'tray:set-timer': (timer: TrayTimer | null) => void;
  'autostart:get': () => boolean;
  'autostart:set': (on: boolean) => void;
  'recorder:host-name': () => string;
  'recorder:status': () => unknown;
  'recorder:check': () => Omit<RecorderCheck, 'links'> & {
    links: Omit<RecorderLink, 'setupTitle'>[];
  };
  'recorder:retry': () => void;
  'recorder:install': (device: RecorderSetup) => { state: string; reason?: string };
  'recorder:remove': () => void;
  'recorder:log-out': () => void;
}

export interface DesktopEvents {
  'open-path': string;
  /** The id of the running time entry. */
  'tray:stop-timer': string;
  'recorder:progress': RecorderProgress;
}

export interface DesktopDescription {
  shellVersion: string;
  bridgeVersion: number;
  /** An interface build that did not start. */
  failedBuild?: string;
  /** Whether the shell can drop an interface build that it has downloaded. */
  discardsUpdates: boolean;
  /** Whether the shell can install its own releases. */
  appUpdates: boolean;
  secretsEncrypted: boolean;
}
