/*
 * Builds the platform object for the desktop shell by mapping each operation to a named channel of
 * the bridge. The shell's description decides which optional parts exist, and the phone-only
 * services are null. Failures that arrive inside an answer are turned into thrown errors, so
 * callers handle them like any other rejection. Calls that return nothing to the caller are logged
 * if they fail. The chosen server and a path waiting to be opened are kept in memory.
 */
import { isOutsideLink } from './addresses.ts';
import type { DesktopBridge } from './desktopBridge.ts';
import { createMicrophone } from './microphone.ts';
import { createOpenPaths } from './openPaths.ts';
import type { AppUpdates, InterfaceUpdates, Platform, ServerChoice } from './platform.ts';
import { browserStorage } from './safeStorage.ts';
import type { TimeRecorder } from './timeRecorder.ts';

/** Everything that the desktop shell offers, through its bridge. */
export async function createDesktopPlatform(bridge: DesktopBridge): Promise<Platform> {
  const { open, onOpenPath } = createOpenPaths();
  // Subscribed before the first await, so a path that arrives while the shell is still describing
  // itself is kept until a listener comes.
  bridge.on('open-path', open);
  // Neither call depends on the other, so they run together; if one fails, creating the platform
  // fails.
  const [shell, server] = await Promise.all([
    bridge.invoke('info:get'),
    bridge.invoke('server:get'),
  ]);
  const { shellVersion, bridgeVersion, failedBuild, secretsEncrypted } = shell;
  return {
    info: { shell: 'desktop', shellVersion, bridgeVersion, failedBuild },
    storage: browserStorage(),
    secrets: {
      get: (key) => bridge.invoke('secrets:get', key),
      set: (key, value) => bridge.invoke('secrets:set', key, value),
      remove: (key) => bridge.invoke('secrets:remove', key),
    },
    server: createServerChoice(bridge, server),
    microphone: createMicrophone(
      "Ostrel can't reach your microphone. Check that one is connected and that Settings › Privacy › Microphone allows apps to use it.",
    ),
    clipboard: { writeText: (text) => bridge.invoke('clipboard:write', text) },
    notifications: {
      // The desktop asks the user for no permission, so both calls report it as granted without
      // using the bridge.
      permission: async () => 'granted',
      request: async () => 'granted',
      show: (notification) => bridge.invoke('notifications:show', notification),
    },
    appearance: {
      setScheme: (scheme) =>
        sendOff('match the window theme', bridge.invoke('appearance:set', scheme)),
    },
    updates: createInterfaceUpdates(bridge, shell.discardsUpdates),
    appUpdates: shell.appUpdates ? createAppUpdates(bridge) : null,
    navigation: {
      openExternal: (address) => {
        // Other schemes, such as "javascript:" or "file:", are ignored without an error.
        if (isOutsideLink(address)) {
          sendOff('open the link', bridge.invoke('external:open', address));
        }
      },
      onOpenPath,
    },
    desktop: {
      secretsEncrypted,
      tray: {
        setTimer: (timer) => sendOff('update the tray', bridge.invoke('tray:set-timer', timer)),
        // Returns the bridge's function that ends the subscription.
        onStopTimer: (listener) => bridge.on('tray:stop-timer', listener),
      },
      autostart: {
        get: () => bridge.invoke('autostart:get'),
        set: (on) => bridge.invoke('autostart:set', on),
      },
    },
    timeRecorder: bridgeVersion >= 2 ? createTimeRecorder(bridge) : null,
    healthData: null,
    medicineReminders: null,
    appointmentReminders: null,
    healthNudges: null,
    feelingsPhone: null,
    flarePhone: null,
  };
}

/** For calls that nobody awaits: a failure is only logged. */
function sendOff(what: string, call: Promise<void>): void {
  call.catch((error: unknown) => console.error(`The desktop app could not ${what}.`, error));
}

function createServerChoice(bridge: DesktopBridge, chosen: string | null): ServerChoice {
  // Held in memory so that `current` can answer without a call to the shell.
  let current = chosen;
  return {
    selectable: true,
    current: () => current,
    check: async (address) => {
      const { origin, error } = await bridge.invoke('server:check', address);
      // The shell reports a refused address as a normal answer, so it is turned into an error
      // here. An answer without an origin counts as a failure too, and an error wins even if an
      // origin comes with it.
      if (error || !origin) throw new Error(error);
      return origin;
    },
    select: async (origin) => {
      await bridge.invoke('server:set', origin);
      // Follows the shell's confirmation; after a failed call the previous server stays current.
      current = origin;
    },
  };
}

/**
 * If the shell can't discard a build, `discard` is missing rather than a function that fails, so
 * callers can check for it.
 */
function createInterfaceUpdates(bridge: DesktopBridge, canDiscard: boolean): InterfaceUpdates {
  return {
    download: (manifest) => bridge.invoke('updates:download', manifest),
    apply: () => bridge.invoke('updates:apply'),
    ...(canDiscard && { discard: () => bridge.invoke('updates:discard') }),
    confirmStarted: () => bridge.invoke('updates:confirm'),
  };
}

function createAppUpdates(bridge: DesktopBridge): AppUpdates {
  return {
    prepare: () => bridge.invoke('app-update:prepare'),
    install: async () => {
      const failure = await bridge.invoke('app-update:install');
      // Null or undefined means that the shell reported no failure; an object carries the text to
      // show.
      if (failure) throw new Error(failure.error);
    },
  };
}

/**
 * Passes the recorder's calls straight to the bridge, except for `check`, which adds a title to
 * each link. Created only for a bridge version of 2 or higher.
 */
function createTimeRecorder(bridge: DesktopBridge): TimeRecorder {
  return {
    kind: 'computer',
    hostName: () => bridge.invoke('recorder:host-name'),
    status: () => bridge.invoke('recorder:status'),
    check: async () => {
      const check = await bridge.invoke('recorder:check');
      // A link with the line "Off" and the title "Server" gets "Off"; without a line it gets
      // "Server".
      const links = check.links.map((link) => ({ ...link, setupTitle: link.line || link.title }));
      return { ...check, links };
    },
    retry: () => bridge.invoke('recorder:retry'),
    onProgress: (listener) => bridge.on('recorder:progress', listener),
    install: (device) => bridge.invoke('recorder:install', device),
    remove: () => bridge.invoke('recorder:remove'),
    logOut: () => bridge.invoke('recorder:log-out'),
  };
}
