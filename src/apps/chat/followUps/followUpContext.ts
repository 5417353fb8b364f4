import { createContext, useContext } from 'react';
import type { FollowUpController } from './useFollowUpController.ts';

export interface ChatFollowUpControls extends FollowUpController {
  showDetails: () => void;
  editSchedule: () => void;
  confirmDelete: () => void;
  /** Refetches it, and resets the open dialogs to the answer. Resolves to whether that succeeded. */
  reload: () => Promise<boolean>;
}

export const FollowUpContext = createContext<ChatFollowUpControls | undefined>(undefined);

/** Undefined outside a `FollowUpProvider`. */
export const useChatFollowUp = () => useContext(FollowUpContext);
