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

/** Whether this is the server's copy of a message that was sent, queued or read by the running reply. */
export const isQueuedAs = (
  queued: Pick<WaitingMessage, 'content' | 'files'> & Partial<WaitingMessage>,
  sent: MessageBody,
) =>
  queued.content === sent.content &&
  (queued.skill ?? null) === (sent.skill ?? null) &&
  sent.file_ids.every((id) => queued.files?.some((file) => file.id === id));
