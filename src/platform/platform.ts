import type {
  AppointmentReminderService,
  FeelingsPhoneService,
  FlarePhoneService,
  HealthDataReader,
  HealthNudgeService,
  MedicineReminderService,
} from './phoneServices.ts';
import type { TimeRecorder } from './timeRecorder.ts';

/**
 * What the shell around the page offers, as one record built once at start-up. A member that the
 * shell does not offer is null or absent; every caller then does what a web page can do.
 */
export interface Platform {
  info: PlatformInfo;
  storage: { local: KeyValueStore; session: KeyValueStore };
  secrets: SecretStore;
  server: ServerChoice;
  microphone: Microphone;
  clipboard: PlatformClipboard;
  notifications: PlatformNotifications;
  appearance: PlatformAppearance;
  updates: InterfaceUpdates;
  appUpdates: AppUpdates | null;
  navigation: PlatformNavigation;
  desktop: DesktopExtras | null;
  timeRecorder: TimeRecorder | null;
  healthData: HealthDataReader | null;
  medicineReminders: MedicineReminderService | null;
  appointmentReminders: AppointmentReminderService | null;
  healthNudges: HealthNudgeService | null;
  feelingsPhone: FeelingsPhoneService | null;
  flarePhone: FlarePhoneService | null;
  fileShare?: FileShare;
  fileSave?: FileSave;
}

export interface PlatformInfo {
  shell: 'web' | 'desktop' | 'android';
  shellVersion: string | null;
  bridgeVersion: number;
  /** An interface build that the desktop shell reports as failed. */
  failedBuild?: string;
  phoneDisplay?: { androidVersion?: string; webViewVersion?: string };
}

/** Never fails: a store that cannot be reached reads as null and ignores writes. */
export interface KeyValueStore {
  get(key: string): string | null;
  set(key: string, value: string): void;
  remove(key: string): void;
}

export interface SecretStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export interface ServerChoice {
  selectable: boolean;
  /** The chosen server's origin; '' on the web; null in a shell where none has been chosen. */
  current(): string | null;
  /** Gives the normalised origin, or fails with a text for the user. */
  check(address: string): Promise<string>;
  select(origin: string): Promise<void>;
  askShellToChange?: () => void;
}

export interface Microphone {
  deniedHelp: string;
  open(): Promise<MediaStream>;
}

export class MicrophoneError extends Error {
  override name = 'MicrophoneError';
  readonly reason: 'unavailable' | 'denied';
  constructor(reason: 'unavailable' | 'denied') {
    super(`Microphone ${reason}`);
    this.reason = reason;
  }
}

export interface PlatformClipboard {
  writeText(text: string): Promise<void>;
}

export type NotificationPermissionState = 'granted' | 'denied' | 'prompt' | 'unavailable';

export interface PlatformNotification {
  id: string;
  title: string;
  body: string;
  /** The in-app path that a press opens. */
  path?: string;
}

export interface PlatformNotifications {
  permission(): Promise<NotificationPermissionState>;
  request(): Promise<NotificationPermissionState>;
  show(notification: PlatformNotification): Promise<void>;
  scheduling?: { openExactAlarmSettings(): Promise<void> };
}

export interface PlatformAppearance {
  setScheme(scheme: 'dark' | 'light'): void;
}

/** One interface build that the server offers, at /shell/manifest.json. */
export interface ShellManifest {
  /** Named as a running page names its own build: by the address of its main module script. */
  build: string;
  builtAt?: string;
  /** The lowest bridge version of each shell that can run the build. */
  requires: { desktop: number; android: number };
  bundle: { url: string; sha256: string; size: number };
}

export interface InterfaceUpdates {
  download(manifest: ShellManifest): Promise<void>;
  apply(): Promise<void>;
  discard?: () => Promise<void>;
  confirmStarted(): Promise<void>;
}

export interface AppUpdates {
  /** The newest published release, or null when there is none newer. */
  prepare(): Promise<string | null>;
  install(): Promise<void>;
  installation?: {
    /** Whether a notification brings the user back, and whether the system allows installing. */
    status(): Promise<{ notifies: boolean; canInstall: boolean }>;
    openSettings(): Promise<void>;
  };
}

export interface PlatformNavigation {
  openExternal(address: string): void;
  /** Registers a listener for in-app paths that the shell asks to open; gives its removal. */
  onOpenPath(listener: (path: string) => void): () => void;
  openPath?: (path: string) => void;
  minimizeApp?: () => Promise<void>;
}

export interface DesktopExtras {
  secretsEncrypted: boolean;
  tray: {
    setTimer(timer: TrayTimer | null): void;
    /** Told the id of the time entry that the user stops in the tray; gives the listener's removal. */
    onStopTimer(listener: (entryId: string) => void): () => void;
  };
  autostart: { get(): Promise<boolean>; set(on: boolean): Promise<void> };
}

export interface TrayTimer {
  entryId: string;
  label: string;
  startedAt: string;
}

export interface FileShare {
  canShare(file: File): boolean;
  /** Fails with an `AbortError` when the user changes their mind. */
  share(file: File): Promise<void>;
  composeEmail?: (email: PreparedEmail) => Promise<void>;
}

export interface PreparedEmail {
  to: string;
  subject: string;
  body: string;
  attachment: File | null;
}

export interface FileSave {
  /** Fails with an `AbortError` when the user changes their mind. */
  save(file: File): Promise<void>;
}
