import type { PhoneModules } from '#/platform/phoneModules.ts';
import { readHealthStore } from './healthStore.ts';
import { standInRecorder } from './recorder.ts';
import { type ShellState, StandIn } from './standIn.ts';

/** The modules without their listeners, which are the same in all of them. */
type Answers = {
  [Name in keyof PhoneModules]: {
    [Operation in Exclude<keyof PhoneModules[Name], 'addListener'>]: PhoneModules[Name][Operation];
  };
};

/** Replaces the phone shell: its native modules, with everything behind them in memory. */
const shell = new StandIn((shell) => {
  const allow = (what: keyof ShellState['allowed']) => async () =>
    shell.keep({ allowed: { ...shell.state.allowed, [what]: true } });
  const keepService = (name: string, change: object) =>
    shell.keep({
      services: { ...shell.state.services, [name]: { ...shell.state.services[name], ...change } },
    });
  /** A service that runs for the device it was set up with. */
  const service = (name: string) => ({
    status: async () => ({
      account: null,
      deviceId: null,
      lastSyncAt: null,
      lastError: null,
      ...shell.state.allowed,
      notifications: shell.state.notifications,
      hasWidget: false,
      reminders: true,
      ...shell.state.services[name],
      configured: Boolean(shell.state.services[name]),
    }),
    configure: async (device: object) => keepService(name, device),
    stop: async () => shell.keep({ services: { ...shell.state.services, [name]: undefined } }),
    syncNow: async () => {
      if (shell.state.services[name]) keepService(name, { lastError: shell.state.syncError });
    },
    openSettings: async () => {
      shell.keep({ notifications: 'granted' });
    },
    preferences: async (chosen: object) => keepService(name, chosen),
  });

  const recorder = standInRecorder(shell, 'phone', 'progress');

  const modules: Answers = {
    OstrelShell: {
      describe: async () => ({
        shellVersion: shell.state.shellVersion,
        bridgeVersion: shell.state.bridgeVersion,
        androidVersion: '16',
        webViewVersion: '143.0.7499.52',
        server: shell.state.server,
        launchPath: null,
        hasSamsungHealth: false,
        allowsLocalHttp: true,
      }),
      selectServer: async ({ origin }) => shell.keep({ server: origin }),
      copyText: ({ text }) => navigator.clipboard.writeText(text),
      setScheme: async () => {},
      openExternal: async ({ address }) => void window.open(address, '_blank', 'noopener'),
      minimize: async () => {},
    },
    OstrelSecrets: {
      get: async ({ key }) => ({ value: shell.state.secrets[key] ?? null }),
      set: async ({ key, value }) => shell.keepSecret(key, value),
      remove: async ({ key }) => shell.keepSecret(key, null),
    },
    OstrelNotifications: {
      permission: async () => ({ state: shell.state.notifications }),
      request: async () => {
        // A user who has refused isn't asked again, and has to go to the settings.
        if (shell.state.notifications === 'prompt') shell.keep({ notifications: 'granted' });
        return { state: shell.state.notifications };
      },
      show: async () => {},
      openExactAlarmSettings: allow('exactAlarms'),
    },
    OstrelInterfaceUpdates: {
      download: async () => {},
      apply: async () => window.location.reload(),
      discard: async () => {},
      confirmStarted: async () => {},
    },
    OstrelAppUpdates: {
      prepare: async () => ({ version: shell.state.release }),
      install: async () => shell.installRelease(),
      installation: async () => ({ notifies: true, canInstall: shell.state.canInstall }),
      openInstallSettings: async () => {
        shell.keep({ canInstall: true });
        // The user comes back from the settings.
        setTimeout(() => document.dispatchEvent(new Event('visibilitychange')), 500);
      },
    },
    OstrelFiles: {
      share: async () => {},
      save: async () => {},
      composeEmail: async () => {},
    },
    OstrelTimeRecorder: {
      hostName: async () => ({ name: 'Stand-in phone' }),
      status: async () => ({}),
      check: async () => recorder.check(),
      retry: recorder.fix,
      install: recorder.install,
      remove: recorder.remove,
      act: recorder.fix,
    },
    OstrelHealthData: {
      granted: async () => ({ kinds: shell.state.healthKinds }),
      request: async ({ kinds }) => {
        const healthKinds = kinds.filter((kind) => !shell.state.refusedHealthKinds.includes(kind));
        shell.keep({ healthKinds });
        return { kinds: healthKinds };
      },
      openSettings: async () => {
        const { healthKinds, refusedHealthKinds } = shell.state;
        shell.keep({
          healthKinds: [...healthKinds, ...refusedHealthKinds],
          refusedHealthKinds: [],
        });
        // The user has ticked the rest, and comes back.
        setTimeout(() => document.dispatchEvent(new Event('visibilitychange')), 500);
      },
      read: async ({ from, to }) => readHealthStore(from, to, shell.state.healthKinds),
      openSamsungHealth: async () => ({ opened: false }),
    },
    OstrelMedicineReminders: {
      ...service('medicineReminders'),
      syncNow: async () => {
        const { services, syncError: lastError } = shell.state;
        const synced = !lastError && { lastSyncAt: new Date().toISOString() };
        if (services.medicineReminders) keepService('medicineReminders', { lastError, ...synced });
      },
      openSoundSettings: async () => shell.keep({ notifications: 'granted' }),
      openFullScreenSettings: allow('fullScreen'),
      openBatterySettings: allow('batteryUnrestricted'),
    },
    OstrelAppointmentReminders: service('appointmentReminders'),
    OstrelHealthNudges: service('healthNudges'),
    OstrelFeelings: {
      ...service('feelingsPhone'),
      setIcons: async () => {},
      pinWidget: async () => keepService('feelingsPhone', { hasWidget: true }),
      pressStatus: async ({ requestId }) =>
        shell.state.presses[requestId] ?? {
          waiting: false,
          momentUuid: null,
          name: '',
          at: new Date().toISOString(),
          offline: false,
        },
    },
    OstrelFlareReminders: {
      sound: async () => ({ name: 'Soft bell' }),
      comingUp: async () => ({ treatments: [] }),
      preview: async () => {},
      pickSound: async () => ({ name: 'Clear bell' }),
      sample: async () => {},
      pinWidget: async () => {},
    },
  };
  return Object.fromEntries(
    Object.entries(modules).flatMap(([name, operations]) =>
      Object.entries(operations).map(([operation, answer]) => [`${name}.${operation}`, answer]),
    ),
  );
});

const headers = new Map<string, { name: string; rtype?: 'promise' }[]>();
for (const operation of Object.keys(shell.operations)) {
  const [module = '', name = ''] = operation.split('.');
  const listening = [{ name: 'addListener' }, { name: 'removeListener' }];
  headers.set(module, [...(headers.get(module) ?? listening), { name, rtype: 'promise' }]);
}

/** The native side of the bridge, as the phone's web view puts it on the window. */
const removals = new Map<string, () => void>();
Object.assign(window, {
  androidBridge: { postMessage: () => {} },
  Capacitor: {
    isNativePlatform: () => true,
    PluginHeaders: [...headers].map(([name, methods]) => ({ name, methods })),
    nativePromise: (module: string, operation: string, sent?: object) =>
      shell.ask(`${module}.${operation}`, ...(sent ? [sent] : [])),
    nativeCallback: (
      _module: string,
      operation: string,
      { eventName, callbackId = '' }: { eventName: string; callbackId?: string },
      listener: (value: unknown) => void,
    ) => {
      if (operation === 'removeListener') {
        removals.get(callbackId)?.();
        return callbackId;
      }
      const id = String(removals.size + 1);
      removals.set(id, shell.on(eventName, listener));
      return id;
    },
  },
});
