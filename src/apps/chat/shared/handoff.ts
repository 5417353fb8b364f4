import type { ModelChoice } from '#/api/chatModels.ts';
import type { ChatFile } from '#/ui/files/records.ts';

/** What another screen has prepared for a new chat: a draft to finish, or a message to send at once. */
export type ChatHandoff =
  | { kind: 'draft'; text: string; skill?: PickedSkill }
  | {
      kind: 'send';
      text: string;
      files: ChatFile[];
      skill: PickedSkill | null;
      model: ModelChoice | null;
      projectId: string | null;
    };

export interface PickedSkill {
  name: string;
  title: string;
}

/** A hand-off as its sender writes it: all but kind and text may be left out. */
type Prepared = Pick<ChatHandoff, 'kind' | 'text'> & Partial<ChatHandoff>;

/** The state of a navigation to `/chat` that carries a hand-off. */
export const chatHandoffState = (chatHandoff: Prepared) => ({ chatHandoff });
