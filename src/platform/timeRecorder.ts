/** The recorder of a shell: what the computer or phone is used for, sent to the server by itself. */
export interface TimeRecorder {
  kind: 'computer' | 'phone';
  hostName(): Promise<string>;
  status(): Promise<unknown>;
  check(): Promise<RecorderCheck>;
  retry(): Promise<void>;
  /** Told how each link of a running set-up gets on; gives the listener's removal. */
  onProgress(listener: (progress: RecorderProgress) => void): () => void;
  /** The state "unsupported" is a failure, told by its reason. */
  install(device: RecorderSetup): Promise<{ state: string; reason?: string }>;
  remove(): Promise<void>;
  /** Ends the computer's desktop session. */
  logOut(): Promise<void>;
  act?: (action: PhoneRecorderAction) => Promise<void>;
  /** Told when the app returns to the foreground; gives the listener's removal. */
  onResume?: (listener: () => void) => () => void;
}

export interface RecorderSetup {
  serverUrl: string;
  deviceId: string;
  /** Only for a new device. */
  deviceKey?: string;
}

export type PhoneRecorderAction = 'usage-access' | 'battery' | 'skip-battery';

export type RecorderAction =
  PhoneRecorderAction | 'record' | 'enable' | 'reinstall' | 'retry' | 'log-out';

/** The chain from the device to the server; each link needs the one before it. */
export interface RecorderCheck {
  status: { state: string; failure?: string | null; deviceId?: string | null };
  title: string;
  body: string;
  shortFix: string;
  action: RecorderAction | null;
  links: RecorderLink[];
  checkedAt: string;
  server: string;
  deviceId: string | null;
  deviceName: string;
  lastSpanAt: string | null;
  lastUploadAt: string | null;
  waitingFiles: number | null;
  sessionStartedAt?: string | null;
  installedAt?: string | null;
}

export type RecorderLinkStatus =
  'ok' | 'fail' | 'warn' | 'running' | 'ready' | 'waiting' | 'not-checked';

export interface RecorderProgress {
  id: string;
  status: RecorderLinkStatus;
  line: string;
}

export interface RecorderLink extends RecorderProgress {
  title: string;
  /** What to call the link while nothing is set up. */
  setupTitle: string;
  explain: string;
  details: RecorderDetail[];
}

export interface RecorderDetail {
  label: string;
  value?: string;
  at?: string;
  /** The value is a code. */
  mono?: boolean;
}
