import { errorText } from '#/api/ApiError.ts';
import type { HealthDataKind, HealthDataReader } from '#/platform/phoneServices.ts';
import type { Platform } from '#/platform/platform.ts';
import { uploadWatchReadings } from './client.ts';
import { uploadChunks, watchDataKinds } from './records.ts';

export interface WatchReaderState {
  allowed: readonly HealthDataKind[];
  /** Whether the phone has reported what is allowed. */
  checked: boolean;
  pending: boolean;
  /** Kept until the next read starts. */
  error: string | null;
  /** The end of the last completed read. */
  lastRead: string | null;
}

const day = 86_400_000;
const pauseBetweenReads = 15 * 60_000;

/**
 * Reads what a watch has written into the phone's health store and uploads it, for one server and user.
 * Nothing here rejects: a failure is stored as the state's `error`.
 */
export class WatchReader {
  private readonly platform: Platform;
  private readonly origin: string | null;
  private readonly storageKey: string;
  private readonly listeners = new Set<() => void>();
  private state: WatchReaderState;
  private lastAttempt: number;
  private inFlight: { done: Promise<void>; abort: AbortController } | null = null;

  constructor(platform: Platform, userId: string) {
    this.platform = platform;
    this.origin = platform.server.current();
    this.storageKey = `health:watch:${this.origin ?? ''}:${userId}:last-read`;
    const stored = platform.storage.local.get(this.storageKey);
    const lastRead = stored && !Number.isNaN(Date.parse(stored)) ? stored : null;
    this.state = { allowed: [], checked: false, pending: false, error: null, lastRead };
    this.lastAttempt = this.lastReadTime();
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  readonly snapshot = (): WatchReaderState => this.state;

  /** Asks the phone what is allowed. */
  readonly refresh = () =>
    this.attempt(async () => {
      this.publish({ allowed: (await this.platform.healthData?.granted()) ?? [], checked: true });
    });

  /** Asks the user for access, then reads. */
  readonly connect = () =>
    this.attempt(async () => {
      const allowed = (await this.platform.healthData?.request(watchDataKinds)) ?? [];
      this.publish({ allowed, checked: true });
      await this.read(true);
    });

  readonly openSettings = () => this.attempt(async () => this.platform.healthData?.openSettings());

  /** Calls during a read share it. Unless forced, reads are 15 minutes apart. */
  read(force = false): Promise<void> {
    const store = this.platform.healthData;
    if (!store) return Promise.resolve();
    const before = this.inFlight;
    if (before && !before.abort.signal.aborted) return before.done;
    // Set as in flight now, so that `cancel` also reaches a read that waits for a cancelled one.
    const abort = new AbortController();
    const done = Promise.resolve(before?.done)
      .then(() => this.readAndUpload(store, force, abort.signal))
      .finally(() => {
        if (this.inFlight?.abort === abort) this.inFlight = null;
      });
    this.inFlight = { done, abort };
    return done;
  }

  cancel(): void {
    this.inFlight?.abort.abort();
    this.lastAttempt = this.lastReadTime();
  }

  /** Call it after the uploaded readings were removed, so that the next read starts from scratch. */
  forgetLastRead(): void {
    this.platform.storage.local.remove(this.storageKey);
    this.publish({ lastRead: null });
  }

  private async readAndUpload(store: HealthDataReader, force: boolean, signal: AbortSignal) {
    const isStale = () => signal.aborted || this.platform.server.current() !== this.origin;
    try {
      const allowed = await store.granted();
      if (isStale()) return;
      this.publish({ allowed, checked: true });
      const now = Date.now();
      if (allowed.length === 0 || (!force && now - this.lastAttempt < pauseBetweenReads)) return;

      this.lastAttempt = now;
      this.publish({ pending: true, error: null });
      // A watch syncs its readings to the phone late, so the last three days are read again.
      const from = Math.max(now - 30 * day, Math.min(now, this.lastReadTime()) - 3 * day);
      for (const chunk of uploadChunks(await store.read(new Date(from), new Date(now)))) {
        if (isStale()) return;
        await uploadWatchReadings(chunk, signal);
      }
      if (isStale()) return;
      const lastRead = new Date(now).toISOString();
      this.platform.storage.local.set(this.storageKey, lastRead);
      this.publish({ lastRead });
    } catch (failure) {
      if (!isStale()) this.fail(failure);
    } finally {
      this.publish({ pending: false });
    }
  }

  private lastReadTime(): number {
    return this.state.lastRead ? Date.parse(this.state.lastRead) : 0;
  }

  private attempt(work: () => Promise<void>): Promise<void> {
    return work().catch((failure) => this.fail(failure));
  }

  private fail(failure: unknown): void {
    this.publish({ error: errorText(failure, 'Could not read your watch. Try again.') });
  }

  private publish(change: Partial<WatchReaderState>): void {
    this.state = { ...this.state, ...change };
    for (const listener of this.listeners) listener();
  }
}

const readers = new WeakMap<Platform, Map<string, WatchReader>>();

/** The reader for the current server and this user; there is only one. */
export function getWatchReader(platform: Platform, userId: string): WatchReader {
  const byAccount = readers.get(platform) ?? new Map<string, WatchReader>();
  const account = `${platform.server.current() ?? ''}:${userId}`;
  const reader = byAccount.get(account) ?? new WatchReader(platform, userId);
  readers.set(platform, byAccount.set(account, reader));
  return reader;
}
