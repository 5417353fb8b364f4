/*
 * Installs an in-memory desktop shell on `window.ostrelDesktop` as soon as the module is loaded.
 * Calls to the bridge's `invoke` go by channel name to the table of answers below, which reads and
 * keeps its values through the shared `shell`. Some channels act on the browser instead, such as
 * the clipboard, a page reload or a new window, and several do nothing.
 */
import type { DesktopBridge, DesktopChannels } from '#/platform/desktopBridge.ts';
import { standInRecorder } from './recorder.ts';
import { StandIn } from './standIn.ts';

/** A channel may answer asynchronously. */
type Answers = {
  /**
   * Takes arguments and results from the real channel types. Together with `satisfies` below, a
   * channel that is missing or answers with the wrong type fails the type check.
   */
  [Name in keyof DesktopChannels]: (
    ...sent: Parameters<DesktopChannels[Name]>
  ) => ReturnType<DesktopChannels[Name]> | Promise<ReturnType<DesktopChannels[Name]>>;
};

/** Replaces the desktop shell: its bridge, with everything behind it in memory. */
const shell = new StandIn((shell) => {
  // Created once for the whole table, so the recorder channels below work on the same one.
  const recorder = standInRecorder(shell, 'computer', 'recorder:progress');
  return {
    'info:get': () => ({
      shellVersion: shell.state.shellVersion,
      bridgeVersion: shell.state.bridgeVersion,
      failedBuild: shell.state.failedBuild,
      discardsUpdates: true,
      appUpdates: true,
      secretsEncrypted: shell.state.secretsEncrypted,
    }),
    'server:get': () => shell.state.server,
    'server:check': (address) =>
      URL.canParse(address)
        ? { origin: new URL(address).origin }
        : { error: 'This is not the address of a server.' },
    'server:set': (server) => shell.keep({ server }),
    'secrets:get': (key) => shell.state.secrets[key] ?? null,
    'secrets:set': (key, value) => shell.keepSecret(key, value),
    'secrets:remove': (key) => shell.keepSecret(key, null),
    'clipboard:write': (text) => navigator.clipboard.writeText(text),
    'notifications:show': () => {},
    'appearance:set': () => {},
    'updates:download': () => {},
    'updates:apply': () => window.location.reload(),
    'updates:discard': () => {},
    'updates:confirm': () => {},
    'app-update:prepare': () => shell.state.release,
    'app-update:install': () => {
      // In a block, so that its result is dropped and the channel answers null.
      shell.installRelease();
      return null;
    },
    'external:open': (address) => void window.open(address, '_blank', 'noopener'),
    'tray:set-timer': (trayTimer) => shell.keep({ trayTimer }),
    'autostart:get': () => shell.state.startsAtLogin,
    'autostart:set': (startsAtLogin) => shell.keep({ startsAtLogin }),
    'recorder:host-name': () => 'stand-in-computer',
    'recorder:status': () => ({}),
    'recorder:check': recorder.check,
    'recorder:retry': recorder.fix,
    'recorder:install': recorder.install,
    'recorder:remove': recorder.remove,
    'recorder:log-out': recorder.fix,
  } satisfies Answers;
});

/**
 * Typed loosely and cast below, so the compiler checks channel names and values in the table of
 * answers, not here.
 */
const bridge = {
  invoke: (channel: string, ...sent: unknown[]) => shell.ask(channel, ...sent),
  on: (event: string, listener: (value: unknown) => void) => shell.on(event, listener),
};
Object.assign(window, { ostrelDesktop: bridge as DesktopBridge });
