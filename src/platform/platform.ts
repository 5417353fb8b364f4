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
 * Everything that the shell around the page offers, in one object created at start-up. A member that
 * the shell does not support is null or missing; callers then fall back to what a web page can do.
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

/** Never throws: if the storage is not available, values are null and writes are ignored. */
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
  /** The chosen server's origin; '' in a browser; null in a shell if none has been chosen. */
  current(): string | null;
  /** Returns the normalised origin, or fails with a message for the user. */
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
  /** The in-app path to open when the notification is pressed. */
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

/** An interface build that the server offers, from /shell/manifest.json. */
export interface ShellManifest {
  /** The address of its main module script, by which a running page also identifies its own build. */
  build: string;
  builtAt?: string;
  /** The minimum bridge version of each shell for this build. */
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
  /** The latest published release, or null if the installed one is up to date. */
  prepare(): Promise<string | null>;
  install(): Promise<void>;
  installation?: {
    /** Whether a notification leads the user back to the app, and whether the system allows installing. */
    status(): Promise<{ notifies: boolean; canInstall: boolean }>;
    openSettings(): Promise<void>;
  };
}

export interface PlatformNavigation {
  openExternal(address: string): void;
  /** Adds a listener for in-app paths that the shell asks to open; returns a function to remove it. */
  onOpenPath(listener: (path: string) => void): () => void;
  openPath?: (path: string) => void;
  minimizeApp?: () => Promise<void>;
}

export interface DesktopExtras {
  secretsEncrypted: boolean;
  tray: {
    setTimer(timer: TrayTimer | null): void;
    /** Called with the id of the time entry that is stopped in the tray; returns an unsubscribe function. */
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
  /** Fails with an `AbortError` if the user cancels. */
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
  /** Fails with an `AbortError` if the user cancels. */
  save(file: File): Promise<void>;
}
