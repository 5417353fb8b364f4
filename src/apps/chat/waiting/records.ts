import type { ChatFile } from '#/ui/files/records.ts';
import type { MessageBody } from '../client.ts';

/** A message that will be answered after the running reply. */
export interface WaitingMessage {
  id: string;
  /** May be empty when it carries files or a skill. */
  content: string;
  files?: ChatFile[];
  /** A skill's name. */
  skill: string | null;
}

/** Whether this is the queued copy of a message that was sent. */
export const isQueuedAs = (queued: WaitingMessage, sent: MessageBody) =>
  queued.content === sent.content &&
  (queued.skill ?? null) === (sent.skill ?? null) &&
  sent.file_ids.every((id) => queued.files?.some((file) => file.id === id));
