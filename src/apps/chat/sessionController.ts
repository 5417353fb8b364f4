import type { ChatFile } from '#/ui/files/records.ts';
import type { ChatMessage } from './records.ts';
import type { Outgoing, PickedSkill } from './shared/handoff.ts';

/** What the pieces of a conversation know of it, and what they can do with it. */
export interface SessionController {
  /** Another with each conversation; the same before and after a new chat gets its id. */
  key: number;
  messages: readonly ChatMessage[];
  /** The messages are being read for the first time. */
  isLoading: boolean;
  loadError: Error | null;
  reload(): void;
  /** The message that is being answered, whichever device sent it. */
  pending: PendingMessage | null;
  /** A send or a reply is under way, or it is not known yet whether one is. */
  isBusy: boolean;
  /** The last reply was stopped. */
  stopped: boolean;
  /** The last message is the user's, and nothing answers it. */
  unanswered: boolean;
  failure: ChatFailure | null;
  dismissFailure(): void;
  /**
   * Says whether the server has the message. One that it lacks comes back into its box, unless the
   * piece that sends it `offersAgain` to do so.
   */
  send(message: Outgoing, offersAgain?: boolean): Promise<boolean>;
  /** For the line of a chat that is being made. Says whether this one is. */
  sendEarly(message: Outgoing, steer: boolean): boolean;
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
   * "backup": the reply is whole, but saving it failed.
   */
  kind: 'unsent' | 'unanswered' | 'lost' | 'backup';
  message: string;
}
