/*
 * Builds the platform object for the phone shell by adapting its native modules to the interfaces
 * that the rest of the app uses. The shell's description is awaited first, because the chosen
 * server, the launch path and the Samsung Health part come from it. The small factories below
 * mostly unwrap the one-field objects that the bridge returns. Three of them also keep state: the
 * current server, the path that waits for a listener, and the reminder account in local storage.
 * Optional modules become null if the shell lacks them.
 */
import { isOutsideLink } from './addresses.ts';
import { createMicrophone } from './microphone.ts';
import { createOpenPaths } from './openPaths.ts';
import {
  type PhoneDescription,
  type PhoneFile,
  type PhoneModules,
  phoneModule,
  phoneModuleIfThere,
} from './phoneModules.ts';
import type { HealthDataReader, MedicineReminderService } from './phoneServices.ts';
import type {
  AppUpdates,
  FileSave,
  FileShare,
  KeyValueStore,
  Platform,
  PlatformNavigation,
  PlatformNotifications,
  ServerChoice,
} from './platform.ts';
import { browserStorage } from './safeStorage.ts';
import { probeServer } from './serverAddress.ts';
import type { TimeRecorder } from './timeRecorder.ts';

/** Everything that the phone shell offers, through its native modules. */
export async function createAndroidPlatform(): Promise<Platform> {
  const shell = phoneModule('OstrelShell');
  const secrets = phoneModule('OstrelSecrets');
  // If this call fails, no platform is created and the failure reaches the caller.
  const phone = await shell.describe();
  const { shellVersion, bridgeVersion, androidVersion, webViewVersion } = phone;
  const storage = browserStorage();
  return {
    info: {
      shell: 'android',
      shellVersion,
      bridgeVersion,
      phoneDisplay: { androidVersion, webViewVersion },
    },
    storage,
    secrets: {
      // The bridge returns an object, so the stored value is taken out of it; null means there is
      // none.
      get: async (key) => (await secrets.get({ key })).value,
      set: (key, value) => secrets.set({ key, value }),
      remove: (key) => secrets.remove({ key }),
    },
    server: createServerChoice(shell, phone),
    microphone: createMicrophone(
      "Ostrel can't reach your microphone. Check that Android settings allow Ostrel to use it.",
    ),
    clipboard: { writeText: (text) => shell.copyText({ text }) },
    notifications: createNotifications(phoneModule('OstrelNotifications')),
    appearance: {
      // Returns nothing to wait for, so a failure only shows up in the log.
      setScheme: (scheme) => sendOff('match the system bars', shell.setScheme({ scheme })),
    },
    updates: phoneModule('OstrelInterfaceUpdates'),
    appUpdates: createAppUpdates(phoneModule('OstrelAppUpdates')),
    navigation: createNavigation(shell, phone.launchPath),
    desktop: null,
    ...createFiles(phoneModule('OstrelFiles')),
    timeRecorder: createTimeRecorder(phoneModuleIfThere('OstrelTimeRecorder')),
    healthData: createHealthData(phoneModuleIfThere('OstrelHealthData'), phone.hasSamsungHealth),
    medicineReminders: createMedicineReminders(
      phoneModuleIfThere('OstrelMedicineReminders'),
      storage.local,
    ),
    appointmentReminders: phoneModuleIfThere('OstrelAppointmentReminders'),
    healthNudges: phoneModuleIfThere('OstrelHealthNudges'),
    feelingsPhone: phoneModuleIfThere('OstrelFeelings'),
    flarePhone: phoneModuleIfThere('OstrelFlareReminders'),
  };
}

/** For calls that nobody awaits: a failure is only logged. */
function sendOff(what: string, call: Promise<unknown>): void {
  call.catch((error: unknown) => console.error(`The phone app could not ${what}.`, error));
}

function createServerChoice(
  shell: PhoneModules['OstrelShell'],
  { server, allowsLocalHttp }: PhoneDescription,
): ServerChoice {
  // A copy in memory lets `current` answer at once, without asking the shell.
  let current = server;
  return {
    selectable: true,
    current: () => current,
    check: (address) => probeServer(address, allowsLocalHttp),
    select: async (origin) => {
      await shell.selectServer({ origin });
      // Changed only after the shell has accepted the server; if that call fails, `current` still
      // names the previous one.
      current = origin;
    },
  };
}

function createNotifications(phone: PhoneModules['OstrelNotifications']): PlatformNotifications {
  return {
    permission: async () => (await phone.permission()).state,
    request: async () => (await phone.request()).state,
    show: (notification) => phone.show(notification),
    scheduling: { openExactAlarmSettings: () => phone.openExactAlarmSettings() },
  };
}

function createAppUpdates(phone: PhoneModules['OstrelAppUpdates']): AppUpdates {
  return {
    prepare: async () => (await phone.prepare()).version,
    install: () => phone.install(),
    installation: {
      status: () => phone.installation(),
      openSettings: () => phone.openInstallSettings(),
    },
  };
}

function createNavigation(
  shell: PhoneModules['OstrelShell'],
  launchPath: string | null,
): PlatformNavigation {
  // The launch path waits here until the first listener subscribes. Paths that arrive later go
  // through the same `open`, and a new one replaces one that is still waiting.
  const { open, onOpenPath } = createOpenPaths(launchPath);
  const follow = shell.addListener('openPath', ({ path }) => open(path));
  // Adding the listener is itself asynchronous, and nobody waits for it, so a failure must be
  // caught here.
  sendOff('follow notifications', follow);
  return {
    openExternal: (address) => {
      if (isOutsideLink(address)) sendOff('open the link', shell.openExternal({ address }));
    },
    onOpenPath,
    minimizeApp: () => shell.minimize(),
  };
}

function createFiles(phone: PhoneModules['OstrelFiles']): {
  fileShare: FileShare;
  fileSave: FileSave;
} {
  return {
    fileShare: {
      canShare: () => true,
      // The file is read completely before the phone is called. The catch belongs to the share
      // call alone, so an error from reading the file reaches the caller unchanged.
      share: async (file) => phone.share(await forBridge(file)).catch(throwCancelAsAbort),
      // Without an attachment the empty value is passed on and no file is read. Failures are not
      // translated here, unlike in `share` and `save`.
      composeEmail: async ({ attachment, ...email }) =>
        phone.composeEmail({ ...email, attachment: attachment && (await forBridge(attachment)) }),
    },
    fileSave: {
      save: async (file) => phone.save(await forBridge(file)).catch(throwCancelAsAbort),
    },
  };
}

/**
 * Turns the phone's code for a cancelled dialog into an AbortError, which is also what the
 * browser's own share call rejects with. Callers can thus treat both alike. Every other failure is
 * thrown on unchanged.
 */
function throwCancelAsAbort(failure: unknown): never {
  const cancelled = failure instanceof Error && 'code' in failure && failure.code === 'CANCELLED';
  throw cancelled ? new DOMException(failure.message, 'AbortError') : failure;
}

/**
 * Native calls can't take a File object, so the content travels as base64 text. The whole file is
 * held in memory meanwhile.
 */
function forBridge(file: File): Promise<PhoneFile> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onerror = () => reject(reader.error);
    reader.onload = () => {
      // Cuts everything up to the first comma: "data:text/plain;base64,SGk=" becomes "SGk=".
      // Base64 itself contains no comma, so the content stays whole.
      const base64 = String(reader.result).replace(/^[^,]*,/, '');
      resolve({ name: file.name, type: file.type, base64 });
    };
    reader.readAsDataURL(file);
  });
}

/**
 * Adapts the native recorder to the interface that it shares with the desktop's. Null tells the
 * app that this shell has no recorder.
 */
function createTimeRecorder(phone: PhoneModules['OstrelTimeRecorder'] | null): TimeRecorder | null {
  if (!phone) return null;
  return {
    kind: 'phone',
    hostName: async () => (await phone.hostName()).name,
    status: () => phone.status(),
    check: () => phone.check(),
    retry: () => phone.retry(),
    onProgress: (listener) => {
      const handle = phone.addListener('progress', listener);
      // The caller needs a function to unsubscribe at once, but the handle arrives later. Chaining
      // on the promise makes the removal work even if the caller unsubscribes before the
      // registration has finished.
      return () =>
        sendOff(
          'stop following the recorder',
          handle.then((one) => one.remove()),
        );
    },
    install: (device) => phone.install(device),
    remove: () => phone.remove(),
    logOut: async () => {
      // The shared interface requires this member, so it rejects rather than appear to succeed.
      throw new Error('A phone has no desktop session to log out of.');
    },
    act: (action) => phone.act({ action }),
    onResume: (listener) => {
      // The event fires both when the page is hidden and when it is shown again; only the second
      // counts as resuming.
      const tellWhenVisible = () => {
        if (document.visibilityState === 'visible') listener();
      };
      document.addEventListener('visibilitychange', tellWhenVisible);
      // Needs the same function object that was added, or the listener would stay.
      return () => document.removeEventListener('visibilitychange', tellWhenVisible);
    },
  };
}

function createHealthData(
  phone: PhoneModules['OstrelHealthData'] | null,
  hasSamsungHealth: boolean,
): HealthDataReader | null {
  if (!phone) return null;
  // The `samsungHealth` member is left out entirely if the phone doesn't have that app, because
  // spreading false adds nothing. Callers can test for its presence.
  return {
    granted: async () => (await phone.granted()).kinds,
    request: async (kinds) => (await phone.request({ kinds })).kinds,
    openSettings: () => phone.openSettings(),
    // Dates cross the bridge as ISO texts in UTC.
    read: (from, to) => phone.read({ from: from.toISOString(), to: to.toISOString() }),
    ...(hasSamsungHealth && {
      samsungHealth: { open: async () => (await phone.openSamsungHealth()).opened },
    }),
  };
}

/** The alarm service doesn't store the account, so this keeps it on the device. */
function createMedicineReminders(
  phone: PhoneModules['OstrelMedicineReminders'] | null,
  store: KeyValueStore,
): MedicineReminderService | null {
  if (!phone) return null;
  // Renaming this key would lose the account that devices have already stored.
  const accountKey = 'medicine-reminders-account';
  return {
    // Joins the phone's own status with the account from local storage.
    status: async () => ({ ...(await phone.status()), account: store.get(accountKey) }),
    // The account is split off, and only the remaining fields go to the phone.
    configure: async ({ account, ...device }) => {
      await phone.configure(device);
      // Stored only after the phone has accepted the configuration, so a failed call leaves the
      // earlier account in place.
      store.set(accountKey, account);
    },
    stop: async () => {
      await phone.stop();
      // The account is forgotten only once the service has really stopped.
      store.remove(accountKey);
    },
    syncNow: () => phone.syncNow(),
    openSoundSettings: (sound) => phone.openSoundSettings({ sound }),
    openFullScreenSettings: () => phone.openFullScreenSettings(),
    openBatterySettings: () => phone.openBatterySettings(),
  };
}
