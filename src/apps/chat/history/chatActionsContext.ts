import { createContext, useContext } from 'react';
import type { ChatPatch } from '../client.ts';
import type { ChatProject } from '../projects/records.ts';
import type { ChatSession } from '../records.ts';

/** What a list provides to its rows, as a context. */
export interface ChatRowActions {
  phone: boolean;
  projects: readonly ChatProject[] | undefined;
  /** The id of the element under which a chat's menu opens, and to which the focus returns. */
  anchorId: (chat: string) => string;
  openMenu: (chat: ChatSession) => void;
  /** The chat whose menu is open. */
  menuOf: string | undefined;
  change: (chat: string, patch: ChatPatch, failureText: string) => void;
  failure: { chat: string; text: string } | undefined;
  dismissFailure: () => void;
}

export const ChatActionsContext = createContext<ChatRowActions | undefined>(undefined);

export function useChatActions(): ChatRowActions {
  const actions = useContext(ChatActionsContext);
  if (!actions) throw new Error('A chat’s row stands inside ChatActions.');
  return actions;
}
