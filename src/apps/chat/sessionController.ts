import type { ChatFile } from '#/ui/files/records.ts';
import type { ChatMessage } from './records.ts';
import type { Outgoing, PickedSkill } from './shared/handoff.ts';

/** The state of the conversation on screen, and what its components can do with it. */
export interface SessionController {
  /** Different for each conversation, but unchanged when a new chat gets its id. */
  key: number;
  messages: readonly ChatMessage[];
  /** The messages are being loaded for the first time. */
  isLoading: boolean;
  loadError: Error | null;
  reload(): void;
  /** The message that is being answered, whichever device sent it. */
  pending: PendingMessage | null;
  /** A message is being sent or answered, or it isn't known yet whether one is. */
  isBusy: boolean;
  /** The last reply was stopped. */
  stopped: boolean;
  /** The last message is the user's, and no reply to it is running. */
  unanswered: boolean;
  failure: ChatFailure | null;
  dismissFailure(): void;
  /** A message is back in the box, perhaps from a new chat that was left before it had an address. */
  tellUnsent(message: string): void;
  /**
   * Resolves to whether the server has the message. If not, the message returns to its box, unless
   * the caller itself `offersAgain` to send it.
   */
  send(message: Outgoing, offersAgain?: boolean): Promise<boolean>;
  /** Queues a message behind the one that is being sent or answered. */
  queue(message: Outgoing, steer: boolean): void;
  stop(): void;
}

export interface PendingMessage {
  content: string | null;
  files: ChatFile[];
  skill: PickedSkill | null;
  startedAt: string;
}

export interface ChatFailure {
  /**
   * "unsent": the server has not stored the message. "unanswered": it has, but no whole reply came.
   * "lost": the connection broke; the server may go on and finish the reply.
   * "unstopped": "Stop" has failed, and the reply goes on.
   * "backup": the reply is whole, but saving it failed.
   */
  kind: 'unsent' | 'unanswered' | 'lost' | 'unstopped' | 'backup';
  message: string;
}
