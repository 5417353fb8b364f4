import type { Query, QueryClient } from '@tanstack/react-query';
import type { Memory } from '#/api/senders.ts';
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
  /** The message that this device is sending, and what it has received of the reply. */
  own: { message: PendingMessage; reply: LiveReply } | null;
  /** The last known run. After its end, it is shown until its stored turn is loaded. */
  held: ShownRun | null;
  failure: ChatFailure | null;
}

/** What this device knows about one chat beyond the server's records. It outlives the chat's screen. */
export class Conversation {
  /** Stays the same when a new chat gets its id. */
  readonly key = ++made;
  readonly cache: QueryClient;
  readonly user: string;
  readonly outbox: Outbox;
  id: string | null = null;
  state: ConversationState = { own: null, held: null, failure: null };
  /** The reply whose end was announced to the user when this device's own stream ended. */
  announced: { startedAt: string | null; finishedAt: number } | null = null;
  /** The user has pressed "Stop" since the last message was sent. */
  stopWanted = false;
  /** The connection of the message that this device is sending. */
  connection: Connection | undefined;
  /** A message is being sent whose reply has not begun: the server may not have it yet. */
  isBeginning = false;
  /** What was sent meanwhile, to be queued behind it. */
  readonly early: { sent: SentMessage; steer: boolean }[] = [];
  /** What is known of earlier attempts to create the chat. */
  readonly creation: Memory = {};
  private readonly listeners = new Set<() => void>();
  private readonly notedSteps = new Set<string>();
  /** The state shown by the current frame, while a reply is arriving. */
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

  /** For the chunks of a reply, which may arrive faster than frames: notifies the screen once a frame. */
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

  /** Takes over what the server reports as running. */
  follow(run: ShownRun | null): void {
    const { own, held } = this.state;
    if (own || held === run) return;
    if (held && !isSameRun(held, run)) this.settle();
    else this.update({ held: run });
  }

  /** Loads the messages of an ended run. The run is removed as soon as they are there. */
  settle(): void {
    const { cache, user, id } = this;
    const { held } = this.state;
    if (!held || !id || held === this.settling) return;
    this.settling = held;
    if (this.state.failure?.kind === 'unstopped') this.update({ failure: null });
    this.markStale(['waiting', 'conversations', 'followUp', 'runs']);
    const read = messagesRead(user, id);
    // A response that is already on its way may be from before the end.
    cache.cancelQueries(read);
    const messages = cache.getQueryCache().build(cache, read);
    const stop = cache.getQueryCache().subscribe((event) => {
      const isRead = event.type === 'updated' && event.action.type === 'success';
      if (event.query !== messages || !(isRead || event.type === 'removed')) return;
      stop();
      if (this.state.held === held) this.update({ held: null });
    });
    // If this fails, the screen shows it, and its next poll takes over.
    cache.prefetchQuery({ ...read, staleTime: 0, retry: 1 });
  }

  /** Invalidates the data of the apps that a reply has written to, and of their cards. */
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
    this.update({ failure: null });
    try {
      if (this.id) await abortChatReply(this.user, this.id);
      this.connection?.endSoon();
    } catch (failure) {
      this.update({ failure: { kind: 'unstopped', message: chatErrorText(failure) } });
    }
    // The messages are loaded when the activity reports the end of the run.
    if (this.id) this.markStale(['activity']);
  }

  markStale(reads: (keyof typeof keys)[]): void {
    for (const read of reads) {
      this.cache.invalidateQueries({ queryKey: keys[read](this.user, this.id ?? undefined) });
    }
  }
}

export const isSameRun = (run: ShownRun, other: ShownRun | null) =>
  !run.isOwn && run.message.startedAt === other?.message.startedAt;

/** Pictures don't change, and Chat's own queries are polled while they are on screen. */
const mayBeOutdated = (read: Query) =>
  !(read.state.data instanceof Blob) &&
  !(read.isActive() && /^(ai-)?chat-/.test(String(read.queryKey[0])));

const { waiting, messages, activity, conversations } = chatQueryKeys;
const keys = { waiting, messages, activity, conversations, ...followUpQueryKeys };

let made = 0;
const known = new Map<string, Conversation>();
forgetOnUserChange(() => known.clear());
