import type { HealthDataKind, PressStatus } from '#/platform/phoneServices.ts';
import type { NotificationPermissionState, TrayTimer } from '#/platform/platform.ts';

/** What a stand-in shell stores on this device. A test sets some of it before the page loads. */
export interface ShellState {
  shellVersion: string;
  bridgeVersion: number;
  /** The selected server's origin: the page's own, unless another one is selected. */
  server: string | null;
  secrets: Record<string, string>;
  /** A newer release of the app, if one is published. */
  release: string | null;
  canInstall: boolean;
  failedBuild?: string;
  secretsEncrypted: boolean;
  startsAtLogin: boolean;
  recorderDevice: string | null;
  /** One of `recorderSituations`. */
  recorderSituation: string;
  trayTimer: TrayTimer | null;
  /** Whether the phone may show notifications. */
  notifications: NotificationPermissionState;
  /** The phone's other settings that an alarm needs. */
  allowed: Record<'exactAlarms' | 'fullScreen' | 'batteryUnrestricted', boolean>;
  /** What may be read from the phone's health store. */
  healthKinds: HealthDataKind[];
  /** What the user leaves unticked when asked for permission. */
  refusedHealthKinds: HealthDataKind[];
  /** The error of each sync of a phone service; null if it works. */
  syncError: string | null;
  /** The presses on the feelings widget, by request id. */
  presses: Record<string, PressStatus>;
  /** The data with which the phone's services were set up. */
  services: Record<string, object | undefined>;
}

type Operation = (...sent: never[]) => unknown;

const storageKey = 'stand-in-shell';

/** Answers for a shell, records the calls, and fails where a test wants it to. */
export class StandIn {
  state: ShellState = {
    shellVersion: '1.4.0',
    bridgeVersion: 2,
    server: window.location.origin,
    secrets: {},
    release: null,
    canInstall: false,
    secretsEncrypted: true,
    startsAtLogin: false,
    recorderDevice: null,
    recorderSituation: 'recording',
    trayTimer: null,
    notifications: 'granted',
    allowed: { exactAlarms: true, fullScreen: true, batteryUnrestricted: false },
    healthKinds: [],
    refusedHealthKinds: [],
    syncError: null,
    presses: {},
    services: {},
    ...window.standInState,
    ...JSON.parse(localStorage.getItem(storageKey) ?? '{}'),
  };
  /** Every call, with its arguments. */
  readonly calls: [operation: string, ...sent: unknown[]][] = [];
  /** The operations that fail, each with its error text. */
  readonly failures: Record<string, string | undefined> = {};
  readonly operations: Record<string, Operation>;
  private readonly listeners = new Map<string, Set<(value: unknown) => void>>();

  constructor(operations: (shell: StandIn) => Record<string, Operation>) {
    this.operations = operations(this);
    window.standIn = this;
  }

  keep(change: Partial<ShellState>): void {
    this.state = { ...this.state, ...change };
    localStorage.setItem(storageKey, JSON.stringify(this.state));
  }

  /** Null deletes it. */
  keepSecret(key: string, value: string | null): void {
    const { [key]: _old, ...others } = this.state.secrets;
    this.keep({ secrets: value === null ? others : { ...others, [key]: value } });
  }

  async ask(operation: string, ...sent: unknown[]): Promise<unknown> {
    this.calls.push([operation, ...sent]);
    console.debug('Shell:', operation, ...sent);
    const failure = this.failures[operation];
    if (failure !== undefined) throw new Error(failure);
    const answer = this.operations[operation] as ((...sent: unknown[]) => unknown) | undefined;
    if (!answer) throw new Error(`The stand-in shell knows no "${operation}".`);
    return answer(...sent);
  }

  on(event: string, listener: (value: unknown) => void): () => void {
    const listeners = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, listeners.add(listener));
    return () => listeners.delete(listener);
  }

  tell(event: string, value: unknown): void {
    for (const listener of this.listeners.get(event) ?? []) listener(value);
  }

  /** The app closes, and opens again as the newer release. */
  installRelease(): void {
    const { release, shellVersion } = this.state;
    this.keep({ shellVersion: release ?? shellVersion, release: null });
    setTimeout(() => window.location.reload(), 1000);
  }
}

declare global {
  interface Window {
    standIn?: StandIn;
    /** Set by a test before the page loads. */
    standInState?: Partial<ShellState>;
  }
}
