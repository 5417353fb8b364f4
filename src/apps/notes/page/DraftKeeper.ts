import * as z from 'zod/mini';
import { ApiError, errorText, isHopeless } from '#/api/ApiError.ts';
import { gotNoAnswer } from '#/api/senders.ts';
import { rememberUser } from '#/api/tokens.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { readStored } from '#/platform/readStored.ts';
import { safeStorage } from '#/platform/safeStorage.ts';
import { isSameContent, isUntitled, type NoteContent, type NoteDraft } from '../records.ts';
import { checkpointNote, getNoteDraft, saveNoteDraft } from './client.ts';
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

/** The screen on which the page is open. */
export interface OpenPage {
  /** Has the list of saves go on with what is unsaved, and the server create a new page. */
  saveLater: () => void;
  onStored: (what: Stored) => void;
  /**
   * The editor has to show this text, which was saved elsewhere. If `before` is given, it keeps what was typed since
   * then, and reports both; false if it can't.
   */
  onReplaced: (body: string, before?: string) => boolean;
}

/** Of a page that the server has yet to create. */
export const unsavedVersion = -1;

const savePause = 1000;
const checkpointPause = 300_000;

const storage = safeStorage(() => globalThis.localStorage);
const copyKey = (userId: string, id: string) => `ostrel-note-draft:${userId}:${id}`;

const content = { body: z.string(), title: z.string() };
const localCopy = z.object({
  ...content,
  version: z.number(),
  known: z.optional(z.array(z.string())),
  typedOver: z.optional(z.array(z.string())),
  /** Earlier versions stored this instead: a save that was still unanswered when this was typed. */
  sent: z.optional(z.object(content)),
});

/** What was typed in a page, as long as the server may not have it. */
export const readCopy = (userId: string, id: string) =>
  readStored(storage, copyKey(userId, id), localCopy);

/** A new page has its id now. */
export function moveCopy(userId: string, from: string, to: string): void {
  const copy = storage.get(copyKey(userId, from));
  if (copy === null) return;
  storage.set(copyKey(userId, to), copy);
  storage.remove(copyKey(userId, from));
}

/** Of the pages that are open in this window, or had a text that was not saved yet when they were left. */
export const keepers = new Map<string, DraftKeeper>();

/** By page, not by screen: reopening a page waits for the saves that its last visit left pending. */
const lastSaves = new Map<string, Promise<unknown>>();

export const savesEnded = (id: string) => lastSaves.get(id) ?? Promise.resolve();

/** For copying the text elsewhere when it can't be saved. */
export const draftAsText = ({ title, body }: NoteContent) => `${title}\n\n${body}`;

/**
 * Keeps what is typed in a page until the server has it: on the device at once, on the server after a pause, and
 * as a revision after a long pause. Saves are sent one at a time, each with the version it is based on.
 */
export class DraftKeeper {
  state: DraftState;
  /** The server's version that the text is based on. */
  version: number;
  id: string;
  private readonly userId: string;
  /** Undefined once its screen is gone. */
  page: OpenPage | undefined;
  private readonly isSameUser = rememberUser();
  private readonly listeners = new Set<() => void>();
  /** Saved instead of a blank title. */
  private titleAsRead: string;
  /** What the server holds; undefined while a save has no answer, which it may have got or not. */
  saved: NoteContent | undefined;
  /**
   * Fingerprints of the text that this draft is based on, and of all that was sent since. If the server
   * holds one of these, nobody else has changed the page.
   */
  private known: string[];
  /** The copy on this device as it was read or written here. */
  private copy: string | null;
  /** Fingerprints of what other windows had typed, and was replaced here: all share that copy. */
  typedOver: string[];
  private timers: ReturnType<typeof setTimeout>[] = [];
  private isSending = false;
  /** All that is unsaved was typed since the user came back, who may have written on another device. */
  private isTypedOn = false;

  constructor(userId: string, id: string, initial: NoteDraft) {
    this.userId = userId;
    this.id = id;
    this.copy = storage.get(this.key);
    const stored = readCopy(userId, id);
    const local = stored && !isSameContent(stored, initial) ? stored : undefined;
    const { body, title, version } = local ?? initial;
    this.state = { body, title, status: 'saved', error: null, savedAt: initial.saved_at };
    this.titleAsRead = initial.title;
    this.saved = version === initial.version ? initial : undefined;
    this.version = version;
    // A copy may be on its way too.
    this.known = [...(local?.known ?? []), fingerprint(local ?? initial)];
    if (local?.sent) this.known.push(fingerprint(local.sent));
    this.typedOver = stored?.typedOver ?? [];
    if (version === unsavedVersion) this.begin(initial);
    this.settleCopy();
  }

  private get key(): string {
    return copyKey(this.userId, this.id);
  }

  subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  open(page: OpenPage): void {
    this.page = page;
    keepers.set(this.id, this);
    this.startTimers();
  }

  close(): void {
    this.stopTimers();
    if (this.isSaved()) {
      keepers.delete(this.id);
      this.flush(true).catch(() => {});
    } else this.page?.saveLater();
    this.page = undefined;
  }

  /** The server has created this page: from now on, it is one like all others. */
  createdAs(id: string, made: NoteDraft): void {
    moveCopy(this.userId, this.id, id);
    keepers.set(id, this);
    this.id = id;
    this.begin(made);
  }

  change = (change: Partial<NoteContent>): void => {
    if (isSameContent({ ...this.state, ...change }, this.state)) return;
    const left = this.ownsCopy() ? undefined : readCopy(this.userId, this.id);
    if (left && !isSameContent(left, this.state)) this.typedOver.push(fingerprint(left));
    this.state = { ...this.state, ...change };
    this.writeCopy();
    if (this.isSaved() && !this.isSending) {
      this.settleCopy();
      this.show({ status: 'saved', error: null });
    } else this.show({ status: 'pending' });
    this.startTimers();
  };

  /** Waits for earlier saves, and rejects if this one fails. A new page is saved once it is created. */
  flush = async (checkpoint = false): Promise<void> => {
    if (isUnsaved(this.id)) this.saveLater();
    else await this.inTurn(() => this.save(checkpoint));
  };

  /** For when this page can't: once it is left or closed, and while it is new. */
  saveLater(): void {
    if (!this.isSaved()) this.page?.saveLater();
  }

  comeBack(): void {
    this.isTypedOn ||= this.isSaved();
    void this.retry();
  }

  /** If nothing is unsaved, what has failed is a checkpoint, and only that is retried. */
  retry = () => this.flush(this.state.status === 'error' && this.isSaved()).catch(() => {});

  /** Discards what was typed in favour of what the server holds, once that is read. */
  reload = (): Promise<void> =>
    this.inTurn(async () => {
      try {
        this.take(await getNoteDraft(this.id));
      } catch (error) {
        this.show({ status: 'error', error: errorText(error, 'Could not load this note.') });
      }
    });

  /**
   * Goes on from what the server holds now, unless both another device and the user have changed the text:
   * then the next save is refused, and the user decides. Who comes back and types on has not seen the other text.
   */
  follow(held: NoteDraft): boolean {
    this.titleAsRead = held.title;
    if (held.version <= this.version || this.isSending) return false;
    const isOwn = this.known.includes(fingerprint(held));
    // A title that was just emptied stays so, for what is typed next.
    if (this.isSaved()) this.take(held, this.state.title.trim() && held.title);
    else if (isOwn || (this.isTypedOn && this.takeIn(held))) this.hold(held, held);
    else return false;
    return true;
  }

  /** A new page is based on what the server makes: an empty one, with a name of its own. */
  private begin(made: NoteDraft): void {
    const title = isUntitled(made.title) ? made.title : 'Untitled';
    if (isUntitled(this.state.title)) this.state = { ...this.state, title };
    this.saved = { title, body: '' };
    this.known.push(fingerprint(this.saved));
    this.follow(made);
  }

  /** Shows what was saved elsewhere beside what was typed; false if both are in the same place. */
  private takeIn({ title, body }: NoteContent): boolean {
    const { saved, page } = this;
    const isTitleTyped = this.snapshot().title !== saved?.title;
    if (!saved || (isTitleTyped && title !== saved.title)) return false;
    if (body !== saved.body && !page?.onReplaced(body, saved.body)) return false;
    if (!isTitleTyped) this.state = { ...this.state, title: this.state.title.trim() && title };
    return true;
  }

  /**
   * Goes on with the copy on this device, also if a closed window has left it. False if that one is based on another
   * version, or something else was typed here.
   */
  takeCopy(): boolean {
    if (this.ownsCopy()) return true;
    const left = readCopy(this.userId, this.id);
    if (left?.version !== this.version || !this.isSaved()) return false;
    const { title, body, known = [], typedOver = [] } = left;
    this.known.push(...known);
    this.typedOver.push(...typedOver);
    this.isTypedOn = false;
    this.show({ title, body, status: 'pending' });
    this.writeCopy();
    this.page?.onReplaced(body);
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
    this.settleCopy();
    this.isSending = true;
    try {
      this.hold(snapshot, await saveNoteDraft(this.id, snapshot, this.version));
      this.isTypedOn = false;
    } catch (error) {
      if (gotNoAnswer(error)) this.saved = undefined;
      throw error;
    } finally {
      this.isSending = false;
    }
  }

  /** Shows a text that was saved elsewhere. */
  private take(held: NoteDraft, title = held.title): void {
    const isNewBody = held.body !== this.state.body;
    this.state = { ...this.state, body: held.body, title };
    this.hold(held, held);
    if (isNewBody) this.page?.onReplaced(held.body);
  }

  /** The server holds this text now. */
  private hold(saved: NoteContent, { version, saved_at }: NoteDraft): void {
    const stored = saved.title === this.saved?.title ? 'body' : 'title';
    this.saved = saved;
    this.version = version;
    this.known = [fingerprint(saved)];
    // The text goes on from this one, whichever window has typed it.
    this.typedOver = this.typedOver.filter((mark) => !this.known.includes(mark));
    this.settleCopy();
    const status = this.isSaved() ? 'saved' : 'pending';
    this.show({ status, error: null, savedAt: saved_at });
    this.page?.onStored(stored);
  }

  private async checkpoint(): Promise<void> {
    await checkpointNote(this.id, this.version);
    if (this.state.status === 'error') this.show({ status: 'saved', error: null });
    this.page?.onStored('checkpoint');
  }

  snapshot(): NoteContent {
    return { body: this.state.body, title: this.state.title.trim() || this.titleAsRead };
  }

  isSaved(): boolean {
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

  /** Otherwise, another window has left its own text on this device. */
  private ownsCopy(): boolean {
    return [this.copy, null].includes(storage.get(this.key));
  }

  private settleCopy(): void {
    if (!this.ownsCopy()) return;
    if (this.isSaved()) storage.remove(this.key);
    else this.writeCopy();
  }

  private writeCopy(): void {
    const { version, known, typedOver } = this;
    const { body, title } = this.state;
    this.copy = JSON.stringify({ body, title, version, known, typedOver });
    storage.set(this.key, this.copy);
  }

  show(change: Partial<DraftState>): void {
    this.state = { ...this.state, ...change };
    for (const listener of this.listeners) listener();
  }
}
