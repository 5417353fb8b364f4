import type { ModelChoice } from '#/api/chatModels.ts';
import type { ChatFile } from '#/ui/files/records.ts';

/** What another screen has prepared for a new chat: a draft to finish, or a message to send at once. */
export type ChatHandoff =
  { kind: 'draft'; text: string; skill?: PickedSkill } | ({ kind: 'send' } & Outgoing);

/** A message with all that goes out with it. */
export interface Outgoing {
  text: string;
  files: ChatFile[];
  skill: PickedSkill | null;
  /** The model and the project are for a chat that does not exist yet. */
  model: ModelChoice | null;
  projectId: string | null;
}

export interface PickedSkill {
  name: string;
  title: string;
}

/** A hand-off as its sender writes it: all but kind and text may be left out. */
type Prepared = Pick<ChatHandoff, 'kind' | 'text'> & Partial<ChatHandoff>;

/** The state of a navigation to `/chat` that carries a hand-off. */
export const chatHandoffState = (chatHandoff: Prepared) => ({ chatHandoff });
