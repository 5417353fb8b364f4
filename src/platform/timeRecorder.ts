/** A shell's recorder: it records how the computer or phone is used, and sends that to the server itself. */
export interface TimeRecorder {
  kind: 'computer' | 'phone';
  hostName(): Promise<string>;
  status(): Promise<unknown>;
  check(): Promise<RecorderCheck>;
  retry(): Promise<void>;
  /** Called with the progress of each link during a set-up; returns an unsubscribe function. */
  onProgress(listener: (progress: RecorderProgress) => void): () => void;
  /** The state "unsupported" means failure, with the reason in `reason`. */
  install(device: RecorderSetup): Promise<{ state: string; reason?: string }>;
  remove(): Promise<void>;
  /** Ends the computer's desktop session. */
  logOut(): Promise<void>;
  act?: (action: PhoneRecorderAction) => Promise<void>;
  /** Called when the app returns to the foreground; returns an unsubscribe function. */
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

/** The state of the chain from the device to the server; each link depends on the one before it. */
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
  /** The title of the link until the recorder is set up. */
  setupTitle: string;
  explain: string;
  details: RecorderDetail[];
}

export interface RecorderDetail {
  label: string;
  value?: string;
  at?: string;
  /** Show the value in a monospaced font. */
  mono?: boolean;
}
