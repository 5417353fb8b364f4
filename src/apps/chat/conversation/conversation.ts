import type { Query, QueryClient } from '@tanstack/react-query';
import { forgetOnUserChange } from '#/api/tokens.ts';
import { nextFrame } from '#/platform/nextFrame.ts';
import { chatErrorText } from '../chatErrorText.ts';
import { abortChatReply, chatQueryKeys, messagesRead } from '../client.ts';
import type { Outbox, SentMessage } from '../composer/outbox.ts';
import type { ChatToolStep } from '../records.ts';
import type { LiveReply } from '../reply/segments.ts';
import { hasChangedRecords } from '../reply/tools.ts';
import type { ChatFailure, PendingMessage } from '../sessionController.ts';
import { followUpQueryKeys } from '../shared/followUp.ts';
import { invalidateSkillQueries } from '../skills/client.ts';
import type { Connection } from './connection.ts';
import type { ShownRun } from './shownRun.ts';

export interface ConversationState {
  /** What this device is sending, and has heard of the reply. */
  own: { message: PendingMessage; reply: LiveReply } | null;
  /** The run last seen. Once it has ended, it stands in for its stored turn until that is read. */
  held: ShownRun | null;
  failure: ChatFailure | null;
}

/** What this device knows of one chat beyond the server's records. It outlives the chat's screen. */
export class Conversation {
  /** Stays the same when a new chat gets its id. */
  readonly key = ++made;
  readonly cache: QueryClient;
  readonly user: string;
  readonly outbox: Outbox;
  id: string | null = null;
  state: ConversationState = { own: null, held: null, failure: null };
  /** The reply whose end this device's own stream has told the user of. */
  announced: { startedAt: string | null; finishedAt: number } | null = null;
  /** The user has pressed "Stop" since the last message was sent. */
  stopWanted = false;
  /** Of the message that this device is sending. */
  connection: Connection | undefined;
  /** Sent while the chat was being made: for its line, as soon as the first reply has begun. */
  readonly early: { sent: SentMessage; steer: boolean }[] = [];
  isBeginning = false;
  private readonly listeners = new Set<() => void>();
  private readonly notedSteps = new Set<string>();
  /** While the frame for the last piece of a reply is being drawn: the state it shows. */
  private drawing: ConversationState | undefined;
  private settling: ShownRun | undefined;

  constructor(cache: QueryClient, user: string, outbox: Outbox) {
    this.cache = cache;
    this.user = user;
    this.outbox = outbox;
  }

  static of(cache: QueryClient, user: string, outbox: Outbox, id: string): Conversation {
    return known.get(`${user} ${id}`) ?? new Conversation(cache, user, outbox).named(id);
  }

  named(id: string): this {
    this.id = id;
    known.set(`${this.user} ${id}`, this);
    return this;
  }

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  update(change: Partial<ConversationState>): void {
    this.state = { ...this.state, ...change };
    for (const tell of this.listeners) tell();
  }

  /** For a reply's pieces, which may come faster than frames: the screen hears once in each. */
  async updateByFrame(change: Partial<ConversationState>): Promise<void> {
    this.state = { ...this.state, ...change };
    if (this.drawing) return;
    while (this.drawing !== this.state) {
      this.drawing = this.state;
      for (const tell of this.listeners) tell();
      await nextFrame();
    }
    this.drawing = undefined;
  }

  /** Takes note of what the server says is running. */
  follow(run: ShownRun | null): void {
    const { own, held } = this.state;
    if (own || held === run) return;
    if (held && !isSameRun(held, run)) this.settle();
    else this.update({ held: run });
  }

  /** Reads what an ended run has left behind. The run goes in the moment its messages are there. */
  settle(): void {
    const { cache, user, id } = this;
    const { held } = this.state;
    if (!held || !id || held === this.settling) return;
    this.settling = held;
    this.markStale(['waiting', 'conversations', 'followUp', 'runs']);
    const read = messagesRead(user, id);
    // An answer that is already on its way may be from before the end.
    cache.cancelQueries(read);
    const messages = cache.getQueryCache().build(cache, read);
    const stop = cache.getQueryCache().subscribe((event) => {
      const isRead = event.type === 'updated' && event.action.type === 'success';
      if (event.query !== messages || !(isRead || event.type === 'removed')) return;
      stop();
      if (this.state.held === held) this.update({ held: null });
    });
    // Should this fail, the screen says so, and its next poll ends the wait.
    cache.prefetchQuery({ ...read, staleTime: 0, retry: 1 });
  }

  /** The apps that a reply wrote to, and their cards, must not go on showing what they read before. */
  noteChanges(steps: readonly ChatToolStep[]): void {
    const news = steps.filter((step) => hasChangedRecords(step) && !this.notedSteps.has(step.id));
    if (news.length === 0) return;
    for (const { id, item } of news) {
      this.notedSteps.add(id);
      if (item?.kind === 'skill') invalidateSkillQueries(this.cache, this.user, item.id);
    }
    this.cache.invalidateQueries({ predicate: mayBeOutdated });
  }

  async stop(): Promise<void> {
    this.stopWanted = true;
    this.connection?.endSoon();
    if (!this.id) return;
    try {
      await abortChatReply(this.user, this.id);
    } catch (failure) {
      this.update({ failure: { kind: 'unanswered', message: chatErrorText(failure) } });
    }
    // The messages follow when the activity says that the run has ended.
    this.markStale(['activity']);
  }

  markStale(reads: (keyof typeof keys)[]): void {
    for (const read of reads) {
      this.cache.invalidateQueries({ queryKey: keys[read](this.user, this.id ?? undefined) });
    }
  }
}

export const isSameRun = (run: ShownRun, other: ShownRun | null) =>
  !run.isOwn && run.message.startedAt === other?.message.startedAt;

/** Pictures stay as they are, and what Chat has on view is polled. */
const mayBeOutdated = (read: Query) =>
  !(read.state.data instanceof Blob) &&
  !(read.isActive() && /^(ai-)?chat-/.test(String(read.queryKey[0])));

const { waiting, messages, activity, conversations } = chatQueryKeys;
const keys = { waiting, messages, activity, conversations, ...followUpQueryKeys };

let made = 0;
const known = new Map<string, Conversation>();
forgetOnUserChange(() => known.clear());
