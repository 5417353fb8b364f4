import * as z from 'zod/mini';
import { ApiError, errorText } from '#/api/ApiError.ts';
import { rememberUser } from '#/api/tokens.ts';
import type { KeyValueStore } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';
import { checkpointNote, getNoteDraft, saveNoteDraft } from '../client.ts';
import { isSameContent, type NoteContent, type NoteDraft } from '../records.ts';

export interface DraftState extends NoteContent {
  status: 'saved' | 'pending' | 'saving' | 'error';
  error: string | null;
  savedAt: string;
}

/** What changed on the server: only the body, the title too, or possibly the list of revisions. */
export type Stored = 'body' | 'title' | 'checkpoint';

interface OpenPage {
  id: string;
  userId: string;
  initial: NoteDraft;
  storage: KeyValueStore;
  onStored: (what: Stored) => void;
}

const savePause = 1000;
const checkpointPause = 300_000;

const content = { body: z.string(), title: z.string() };
const localNoteDraft = z.object({
  ...content,
  version: z.number(),
  /** A save that was still unanswered when this was typed. */
  sent: z.optional(z.object(content)),
});

/** By page, not by screen: reopening a page waits for the saves that its last visit left pending. */
const lastSaves = new Map<string, Promise<unknown>>();

export const savesEnded = (id: string) => lastSaves.get(id) ?? Promise.resolve();

/** For copying the text elsewhere when it can't be saved. */
export const draftAsText = ({ title, body }: NoteContent) => `${title}\n\n${body}`;

/**
 * Saves what is typed in an open page: on the device at once, on the server after a pause, and as a
 * revision after a long pause. Saves are sent one at a time, each with the version it is based on.
 */
export class DraftKeeper {
  state: DraftState;
  /** Saved instead of a blank title. */
  titleAsRead: string;

  private readonly page: OpenPage;
  private readonly key: string;
  private readonly isSameUser = rememberUser();
  private readonly listeners = new Set<() => void>();
  private saved: NoteContent;
  private version: number;
  private timers: ReturnType<typeof setTimeout>[] = [];
  /** Saves that may have reached the server without a response: the pending one, and failed ones. */
  private unanswered: NoteContent[];
  private isSending = false;
  private isGivenUp = false;
  private checkpointFailed = false;

  constructor(page: OpenPage) {
    const { id, userId, initial } = page;
    this.page = page;
    this.key = `ostrel-note-draft:${userId}:${id}`;
    const local = this.readLocal();
    const { body, title, version } = local && !isSameContent(local, initial) ? local : initial;
    this.state = { body, title, status: 'saved', error: null, savedAt: initial.saved_at };
    this.titleAsRead = initial.title;
    this.saved = initial;
    this.version = version;
    this.unanswered = local?.sent ? [local.sent] : [];
  }

  subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  open(): void {
    if (this.isSaved()) this.settleLocal();
    this.startTimers();
  }

  /** Rejects if the text could not be saved. */
  leave = (): Promise<void> => {
    this.stopTimers();
    return this.flush(true).catch((error) => {
      if (!this.isSaved()) throw error;
    });
  };

  change = (change: Partial<NoteContent>): void => {
    if (isSameContent({ ...this.state, ...change }, this.state)) return;
    this.state = { ...this.state, ...change };
    this.writeLocal();
    if (this.isSaved() && !this.isSending) {
      this.settleLocal();
      this.show({ status: 'saved', error: null });
    } else this.show({ status: 'pending' });
    this.startTimers();
  };

  /** Waits for earlier saves, and rejects if this one fails. */
  flush = (checkpoint = false): Promise<void> => {
    const save = savesEnded(this.page.id).then(() => this.save(checkpoint));
    lastSaves.set(
      this.page.id,
      save.catch(() => {}),
    );
    return save;
  };

  /** If only a checkpoint has failed, there is nothing to save, and only the checkpoint is retried. */
  retry = () => this.flush(this.checkpointFailed && this.isSaved()).catch(() => {});

  /**
   * Discards what was typed in favour of what `reload` returns. From then on nothing is saved, not even
   * on leaving. If the reload fails, the typed text is kept after all.
   */
  async discardLocal(reload: () => Promise<NoteDraft>): Promise<NoteDraft | undefined> {
    this.isGivenUp = true;
    try {
      const draft = await reload();
      this.page.storage.remove(this.key);
      return draft;
    } catch (error) {
      this.isGivenUp = false;
      this.show({ status: 'error', error: errorText(error, 'Could not load this note.') });
    }
  }

  private async save(checkpoint: boolean): Promise<void> {
    if (this.isGivenUp || !this.isSameUser()) return;
    try {
      if (!this.isSaved()) await this.saveDraft();
      else if (this.state.status !== 'error') this.show({ status: 'saved' });
      if (checkpoint) await this.checkpoint();
    } catch (error) {
      const fallback = 'Could not save. Your draft is kept on this device.';
      this.show({ status: 'error', error: errorText(error, fallback) });
      throw error;
    }
  }

  private async saveDraft(): Promise<void> {
    const snapshot = this.snapshot();
    const stored = snapshot.title === this.saved.title ? 'body' : 'title';
    this.show({ status: 'saving' });
    this.isSending = true;
    const answer = await this.send(snapshot).finally(() => {
      this.isSending = false;
    });
    this.saved = snapshot;
    this.unanswered = [];
    this.version = answer.version;
    this.settleLocal();
    const status = this.isSaved() ? 'saved' : 'pending';
    this.show({ status, error: null, savedAt: answer.saved_at });
    this.page.onStored(stored);
  }

  private async send(snapshot: NoteContent): Promise<NoteDraft> {
    this.unanswered.push(snapshot);
    try {
      return await saveNoteDraft(this.page.id, snapshot, this.version);
    } catch (error) {
      if (!(error instanceof ApiError && error.status === 409)) throw error;
      // An earlier save may have reached the server although its response was lost.
      const held = await getNoteDraft(this.page.id);
      if (isSameContent(held, snapshot)) return held;
      if (!this.unanswered.splice(0).some((sent) => isSameContent(held, sent))) throw error;
      this.saved = held;
      this.version = held.version;
      this.settleLocal();
      return this.send(snapshot);
    }
  }

  private async checkpoint(): Promise<void> {
    this.checkpointFailed = true;
    await checkpointNote(this.page.id, this.version);
    this.checkpointFailed = false;
    if (this.state.status === 'error') this.show({ status: 'saved', error: null });
    this.page.onStored('checkpoint');
  }

  snapshot(): NoteContent {
    return { body: this.state.body, title: this.state.title.trim() || this.titleAsRead };
  }

  private isSaved(): boolean {
    return isSameContent(this.snapshot(), this.saved);
  }

  private startTimers(): void {
    this.stopTimers();
    const after = (pause: number, checkpoint: boolean) =>
      this.timers.push(setTimeout(() => this.flush(checkpoint).catch(() => {}), pause));
    if (this.isSending || !this.isSaved()) after(savePause, false);
    after(checkpointPause, true);
  }

  private stopTimers(): void {
    for (const timer of this.timers.splice(0)) clearTimeout(timer);
  }

  /** Another window may have stored its own text in the local copy; only our own is updated or removed. */
  private settleLocal(): void {
    const local = this.readLocal();
    if (!local || !isSameContent(local, this.state)) return;
    if (this.isSaved()) this.page.storage.remove(this.key);
    else this.writeLocal();
  }

  private readLocal() {
    return readStored(this.page.storage, this.key, localNoteDraft);
  }

  private writeLocal(): void {
    const { body, title } = this.state;
    const copy = { body, title, version: this.version, sent: this.unanswered.at(-1) };
    this.page.storage.set(this.key, JSON.stringify(copy));
  }

  private show(change: Partial<DraftState>): void {
    this.state = { ...this.state, ...change };
    for (const listener of this.listeners) listener();
  }
}
