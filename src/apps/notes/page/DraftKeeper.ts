import * as z from 'zod/mini';
import { ApiError, errorText, isHopeless } from '#/api/ApiError.ts';
import { gotNoAnswer } from '#/api/senders.ts';
import { rememberUser } from '#/api/tokens.ts';
import type { KeyValueStore } from '#/platform/platform.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { readStored } from '#/platform/readStored.ts';
import { checkpointNote, getNoteDraft, saveNoteDraft } from '../client.ts';
import { localDraftKey, openedHere } from '../localDrafts.ts';
import { isSameContent, type NoteContent, type NoteDraft } from '../records.ts';
import { fingerprint } from './fingerprint.ts';

export interface DraftState extends NoteContent {
  status: 'saved' | 'pending' | 'saving' | 'error';
  error: string | null;
  /** Saving the same again can only fail. */
  isRefused?: boolean;
  savedAt: string;
}

/** What changed on the server: only the body, the title too, or possibly the list of revisions. */
export type Stored = 'body' | 'title' | 'checkpoint';

interface OpenPage {
  id: string;
  userId: string;
  initial: NoteDraft;
  storage: KeyValueStore;
  onStored: (what: Stored, id: string) => void;
  /** The editor has to show this text, which was saved elsewhere. */
  onReplaced: (body: string) => void;
}

/** Of a page that the server has yet to create. */
export const unsavedVersion = -1;

const savePause = 1000;
const checkpointPause = 300_000;

const content = { body: z.string(), title: z.string() };
const localNoteDraft = z.object({
  ...content,
  version: z.number(),
  known: z.optional(z.array(z.string())),
  /** Earlier versions stored this instead: a save that was still unanswered when this was typed. */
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
  /** The server's version that the text is based on. */
  version: number;

  id: string;

  private readonly page: OpenPage;
  private readonly isSameUser = rememberUser();
  private readonly listeners = new Set<() => void>();
  /** What the server holds; undefined while a save has no answer, which it may have got or not. */
  private saved: NoteContent | undefined;
  /**
   * Fingerprints of the text that this draft is based on, and of all that was sent since. If the server
   * holds one of these, nobody else has changed the page.
   */
  private known: string[];
  private timers: ReturnType<typeof setTimeout>[] = [];
  private isSending = false;
  private checkpointFailed = false;
  /** Lets the saves of a new page go: they wait until the server has created it. */
  private release = () => {};

  constructor(page: OpenPage) {
    const { id, initial } = page;
    this.page = page;
    this.id = id;
    if (isUnsaved(id)) {
      openedHere.add(id);
      const created = new Promise<void>((resolve) => {
        this.release = resolve;
      });
      lastSaves.set(id, created);
    }
    const stored = this.readLocal();
    const local = stored && !isSameContent(stored, initial) ? stored : undefined;
    const { body, title, version } = local ?? initial;
    this.state = { body, title, status: 'saved', error: null, savedAt: initial.saved_at };
    this.titleAsRead = initial.title;
    this.saved = initial;
    this.version = version;
    const sent = local?.sent ? [fingerprint(local.sent)] : [];
    this.known = local ? (local.known ?? sent) : [fingerprint(initial)];
  }

  /** The server has created the new page. What was typed meanwhile is saved now, even if its screen is gone. */
  async createdAs(id: string): Promise<void> {
    lastSaves.set(id, savesEnded(this.id));
    this.id = id;
    // Without an answer, the first save reads it.
    await getNoteDraft(id).then(
      (held) => this.follow(held),
      () => {},
    );
    this.release();
  }

  private get key(): string {
    return localDraftKey(this.page.userId, this.id);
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
  flush = (checkpoint = false): Promise<void> => this.inTurn(() => this.save(checkpoint));

  /** If only a checkpoint has failed, there is nothing to save, and only the checkpoint is retried. */
  retry = () => this.flush(this.checkpointFailed && this.isSaved()).catch(() => {});

  /** Discards what was typed in favour of what the server holds, once that is read. */
  reload = (): Promise<void> =>
    this.inTurn(async () => {
      try {
        const held = await getNoteDraft(this.id);
        this.page.storage.remove(this.key);
        this.take(held);
      } catch (error) {
        this.show({ status: 'error', error: errorText(error, 'Could not load this note.') });
      }
    });

  /**
   * Goes on from what the server holds now, unless both another device and the user have changed the text:
   * then the next save is refused, and the user decides.
   */
  follow(held: NoteDraft): boolean {
    if (held.version <= this.version || this.isSending) return false;
    const isOwn =
      this.version === unsavedVersion ||
      this.known.includes(fingerprint(held)) ||
      isSameContent(held, this.snapshot());
    if (this.isSaved()) this.take(held);
    else if (isOwn) this.hold(held, held);
    else return false;
    return true;
  }

  private inTurn(work: () => Promise<void>): Promise<void> {
    const turn = savesEnded(this.id).then(work);
    lastSaves.set(
      this.id,
      turn.catch(() => {}),
    );
    return turn;
  }

  private async save(checkpoint: boolean): Promise<void> {
    if (!this.isSameUser()) return;
    try {
      await this.send(checkpoint);
    } catch (error) {
      const fallback = 'Could not save. Your draft is kept on this device.';
      const isRefused = isHopeless(error);
      this.show({ status: 'error', error: errorText(error, fallback), isRefused });
      throw error;
    }
  }

  private async send(checkpoint: boolean): Promise<void> {
    try {
      if (!this.isSaved()) await this.saveDraft();
      else if (this.state.status !== 'error') this.show({ status: 'saved' });
      if (checkpoint) await this.checkpoint();
    } catch (error) {
      const isOutdated = error instanceof ApiError && error.status === 409;
      if (!isOutdated || !this.follow(await getNoteDraft(this.id))) throw error;
      await this.send(checkpoint);
    }
  }

  private async saveDraft(): Promise<void> {
    const snapshot = this.snapshot();
    this.show({ status: 'saving' });
    this.known.push(fingerprint(snapshot));
    this.isSending = true;
    try {
      this.hold(snapshot, await saveNoteDraft(this.id, snapshot, this.version));
    } catch (error) {
      if (gotNoAnswer(error)) this.saved = undefined;
      throw error;
    } finally {
      this.isSending = false;
    }
  }

  /** Shows a text that was saved elsewhere. */
  private take(held: NoteDraft): void {
    const { body, title } = held;
    const isNewBody = body !== this.state.body;
    this.state = { ...this.state, body, title };
    this.hold(held, held);
    if (isNewBody) this.page.onReplaced(body);
  }

  /** The server holds this text now. */
  private hold(saved: NoteContent, { version, saved_at }: NoteDraft): void {
    const stored = saved.title === this.saved?.title ? 'body' : 'title';
    this.saved = saved;
    this.version = version;
    this.known = [fingerprint(saved)];
    this.settleLocal();
    const status = this.isSaved() ? 'saved' : 'pending';
    this.show({ status, error: null, savedAt: saved_at });
    this.page.onStored(stored, this.id);
  }

  private async checkpoint(): Promise<void> {
    this.checkpointFailed = true;
    await checkpointNote(this.id, this.version);
    this.checkpointFailed = false;
    if (this.state.status === 'error') this.show({ status: 'saved', error: null });
    this.page.onStored('checkpoint', this.id);
  }

  snapshot(): NoteContent {
    return { body: this.state.body, title: this.state.title.trim() || this.titleAsRead };
  }

  private isSaved(): boolean {
    return this.saved !== undefined && isSameContent(this.snapshot(), this.saved);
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
    const copy = { body, title, version: this.version, known: this.known };
    this.page.storage.set(this.key, JSON.stringify(copy));
  }

  private show(change: Partial<DraftState>): void {
    this.state = { ...this.state, ...change };
    for (const listener of this.listeners) listener();
  }
}
