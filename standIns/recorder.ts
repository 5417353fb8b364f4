import type {
  RecorderAction,
  RecorderCheck,
  RecorderLink,
  RecorderSetup,
} from '#/platform/timeRecorder.ts';
import type { StandIn } from './standIn.ts';

const chains = {
  computer: {
    desktop: 'Desktop',
    device: 'Server key',
    extension: 'Extension',
    loaded: 'GNOME runs it',
    windows: 'Window changes',
    uploader: 'Uploader',
    server: 'Server',
  },
  phone: {
    phone: 'Phone',
    device: 'Server key',
    access: 'Usage access',
    background: 'Background',
    read: 'App use',
    upload: 'Uploader',
    server: 'Server',
  },
};

interface Situation {
  title: string;
  body: string;
  /** If it differs from the situation's name. */
  state?: string;
  /** Where the chain is broken, on a computer and on a phone. */
  at?: string[];
  status?: RecorderLink['status'];
  action?: RecorderAction;
}

/** The states of a recorder that was set up. The fix for any of them leads to "recording". */
export const recorderSituations: Record<string, Situation> = {
  recording: { title: 'Recording', body: 'Everything reaches your server.' },
  starting: {
    title: 'Waiting for the first change',
    body: 'Switch to another app and back.',
    at: ['windows', 'read'],
    status: 'running',
  },
  importing: {
    title: 'Importing past days',
    body: 'This takes a minute or two.',
    at: ['uploader', 'read'],
    status: 'running',
  },
  'server-unreachable': {
    state: 'upload-failing',
    title: 'The server does not answer',
    body: 'Time is kept here until it does.',
    at: ['server'],
    action: 'retry',
  },
  'upload-failing': {
    title: 'The server refuses this device',
    body: 'Its key was revoked.',
    at: ['device'],
    action: 'record',
  },
  'needs-login': {
    title: 'One step left: log out and in',
    body: 'The extension is loaded at the next login.',
    at: ['loaded', 'access'],
    action: 'log-out',
  },
  disabled: {
    title: 'The extension is turned off',
    body: 'Nothing is recorded while it is.',
    at: ['extension', 'read'],
    action: 'enable',
  },
  outdated: {
    title: 'The extension is too old',
    body: 'This app brings a newer one.',
    at: ['extension', 'read'],
    action: 'reinstall',
  },
  'needs-access': {
    title: 'Allow usage access',
    body: 'Without it app use cannot be read.',
    at: ['windows', 'access'],
    action: 'usage-access',
  },
  'battery-setup': {
    title: 'Let it upload in the background',
    body: 'Otherwise uploads wait until the app is open.',
    at: ['uploader', 'background'],
    status: 'ready',
    action: 'battery',
  },
  'background-restricted': {
    title: 'Uploads are held back',
    body: 'The battery settings restrict this app.',
    at: ['uploader', 'background'],
    status: 'warn',
    action: 'battery',
  },
  'check-unavailable': {
    title: 'The check could not run',
    body: 'The system did not answer.',
    at: ['desktop', 'phone'],
    status: 'not-checked',
    action: 'retry',
  },
  unsupported: {
    title: 'This system cannot be recorded',
    body: 'It does not tell which app is in use.',
    at: ['desktop', 'phone'],
  },
};

const notInstalled: Situation = {
  state: 'not-installed',
  title: 'Not recording yet',
  body: 'Nothing is recorded on this device.',
  at: ['device'],
  status: 'ready',
  action: 'record',
};

/** A recorder that records and uploads nothing, and reports the selected situation. */
export function standInRecorder(shell: StandIn, kind: keyof typeof chains, progressEvent: string) {
  const links = Object.entries(chains[kind]);
  return {
    check(): RecorderCheck {
      const { recorderDevice: deviceId, recorderSituation: name, server } = shell.state;
      const situation = (deviceId && recorderSituations[name]) || notInstalled;
      const { state = name, title, body, at = [], status = 'fail', action = null } = situation;
      const stop = links.findIndex(([id]) => at.includes(id));
      const ago = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();
      const hasRecorded = deviceId && name !== 'starting';
      return {
        status: { state, deviceId, failure: state === 'upload-failing' ? name : null },
        title,
        body,
        shortFix: body,
        action,
        links: links.map(([id, label], place): RecorderLink => {
          const link = {
            id,
            title: label,
            setupTitle: label,
            explain: '',
            details: [{ label: 'Last run', at: ago(1) }],
          };
          if (place === stop)
            return { ...link, status, line: deviceId ? title : '', explain: body };
          return stop < 0 || place < stop
            ? { ...link, status: 'ok', line: deviceId ? 'Works' : '' }
            : { ...link, status: 'waiting', line: '' };
        }),
        checkedAt: ago(0),
        server: server ?? '',
        deviceId,
        deviceName: 'Stand-in',
        lastSpanAt: hasRecorded ? ago(1) : null,
        lastUploadAt: hasRecorded ? ago(stop < 0 ? 2 : 190) : null,
        waitingFiles: state === 'upload-failing' ? 3 : 0,
        sessionStartedAt: ago(4400),
        installedAt: ago(2000),
      };
    },
    async install({ deviceId }: RecorderSetup) {
      if (shell.state.recorderSituation === 'unsupported')
        return { state: 'unsupported', reason: recorderSituations.unsupported?.body ?? '' };
      for (const [id] of links) {
        shell.tell(progressEvent, { id, status: 'running', line: 'Setting up…' });
        await new Promise((done) => setTimeout(done, 120));
        shell.tell(progressEvent, { id, status: 'ok', line: 'Works' });
      }
      shell.keep({ recorderDevice: deviceId, recorderSituation: 'recording' });
      return { state: 'recording' };
    },
    fix: async () => shell.keep({ recorderSituation: 'recording' }),
    remove: async () => shell.keep({ recorderDevice: null }),
  };
}
