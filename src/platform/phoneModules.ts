/*
 * Describes the phone shell's native modules as types and gives access to them by name.
 * `PhoneModules` ties each name to its operations, so both access functions return the right type
 * for the name they are given. One assumes that the module is there, and the other checks first
 * and returns null. The types are promises about native code and nothing verifies them at run
 * time.
 */
import { Capacitor, type PluginListenerHandle, registerPlugin } from '@capacitor/core';
import type {
  AppointmentReminderService,
  FeelingsPhoneService,
  FlarePhoneService,
  HealthDataKind,
  HealthNudgeService,
  MedicineReminderStatus,
  PhoneDevice,
} from './phoneServices.ts';
import type {
  InterfaceUpdates,
  NotificationPermissionState,
  PlatformNotification,
} from './platform.ts';
import type {
  PhoneRecorderAction,
  RecorderCheck,
  RecorderProgress,
  RecorderSetup,
} from './timeRecorder.ts';

/**
 * The native modules of the phone shell and their operations. The bridge only passes objects, so no
 * operation takes or returns a plain value.
 */
export interface PhoneModules {
  OstrelShell: {
    describe(): Promise<PhoneDescription>;
    selectServer(server: { origin: string }): Promise<void>;
    copyText(copy: { text: string }): Promise<void>;
    setScheme(appearance: { scheme: 'dark' | 'light' }): Promise<void>;
    openExternal(link: { address: string }): Promise<void>;
    minimize(): Promise<void>;
    /**
     * Delivers in-app paths that the shell asks to open while the page is running; the path that
     * started the app comes from `describe`.
     */
    addListener: Listening<'openPath', { path: string }>;
  };
  OstrelSecrets: {
    /**
     * A null value means that nothing is stored under the key.
     */
    get(secret: { key: string }): Promise<{ value: string | null }>;
    set(secret: { key: string; value: string }): Promise<void>;
    remove(secret: { key: string }): Promise<void>;
  };
  OstrelNotifications: {
    permission(): Promise<{ state: NotificationPermissionState }>;
    request(): Promise<{ state: NotificationPermissionState }>;
    show(notification: PlatformNotification): Promise<void>;
    openExactAlarmSettings(): Promise<void>;
  };
  /**
   * `Required` makes optional members such as `discard` mandatory, so the module can serve as the
   * platform's `updates` without an adapter.
   */
  OstrelInterfaceUpdates: Required<InterfaceUpdates>;
  OstrelAppUpdates: {
    prepare(): Promise<{ version: string | null }>;
    install(): Promise<void>;
    installation(): Promise<{ notifies: boolean; canInstall: boolean }>;
    openInstallSettings(): Promise<void>;
  };
  /** If the user cancels, a call fails with the code "CANCELLED". */
  OstrelFiles: {
    share(file: PhoneFile): Promise<void>;
    save(file: PhoneFile): Promise<void>;
    composeEmail(email: PhoneEmail): Promise<void>;
  };
  OstrelTimeRecorder: {
    hostName(): Promise<{ name: string }>;
    /**
     * The shape of the status is left open here, so readers have to examine it themselves.
     */
    status(): Promise<object>;
    check(): Promise<RecorderCheck>;
    retry(): Promise<void>;
    install(device: RecorderSetup): Promise<{ state: string; reason?: string }>;
    remove(): Promise<void>;
    act(step: { action: PhoneRecorderAction }): Promise<void>;
    addListener: Listening<'progress', RecorderProgress>;
  };
  OstrelHealthData: {
    granted(): Promise<{ kinds: HealthDataKind[] }>;
    request(wish: { kinds: readonly HealthDataKind[] }): Promise<{ kinds: HealthDataKind[] }>;
    openSettings(): Promise<void>;
    /**
     * Both ends are ISO texts, because a Date object can't cross the bridge as such.
     */
    read(span: { from: string; to: string }): Promise<{ sleep: unknown[]; days: unknown[] }>;
    openSamsungHealth(): Promise<{ opened: boolean }>;
  };
  OstrelMedicineReminders: {
    /**
     * The account is left out here and in `configure`, since the interface keeps it in its own
     * storage.
     */
    status(): Promise<Omit<MedicineReminderStatus, 'account'>>;
    configure(device: Omit<PhoneDevice, 'account'>): Promise<void>;
    stop(): Promise<void>;
    syncNow(): Promise<void>;
    openSoundSettings(settings: { sound: 'reminder' | 'alarm' }): Promise<void>;
    openFullScreenSettings(): Promise<void>;
    openBatterySettings(): Promise<void>;
  };
  /**
   * This service and the three below already take and return objects, so the platform exposes them
   * without an adapter.
   */
  OstrelAppointmentReminders: AppointmentReminderService;
  OstrelHealthNudges: HealthNudgeService;
  OstrelFeelings: FeelingsPhoneService;
  OstrelFlareReminders: FlarePhoneService;
}

/**
 * What the shell reports once at the start, before the platform object exists.
 */
export interface PhoneDescription {
  shellVersion: string;
  bridgeVersion: number;
  androidVersion?: string;
  webViewVersion?: string;
  /** The chosen server's origin. */
  server: string | null;
  /** The in-app path of the notification or link that started the app; null once a page has received it. */
  launchPath: string | null;
  /**
   * Decides whether the health data reader offers to open Samsung Health.
   */
  hasSamsungHealth: boolean;
  /** Set by test builds, so that they can use a server on the developer's machine. */
  allowsLocalHttp?: boolean;
}

/**
 * A file in a form that the bridge can pass. `base64` is the bare content, without the prefix of a
 * data URL.
 */
export interface PhoneFile {
  name: string;
  type: string;
  base64: string;
}

export interface PhoneEmail {
  to: string;
  subject: string;
  body: string;
  /**
   * Null if the email has no attachment.
   */
  attachment: PhoneFile | null;
}

/**
 * The handle comes in a promise, so code that unsubscribes has to wait for it before it can remove
 * the listener.
 */
type Listening<Name extends string, Event> = (
  name: Name,
  listener: (event: Event) => void,
) => Promise<PluginListenerHandle>;

/**
 * Doesn't check that the shell has the module, so use it only for those that every supported shell
 * contains.
 */
export function phoneModule<Name extends keyof PhoneModules>(name: Name): PhoneModules[Name] {
  return registerPlugin<PhoneModules[Name]>(name);
}

/** For a module that older shells may not have. */
export function phoneModuleIfThere<Name extends keyof PhoneModules>(name: Name) {
  // The check comes first because registering gives back an object even for a module that is
  // missing.
  return Capacitor.isPluginAvailable(name) ? phoneModule(name) : null;
}
