import { createContext, useContext } from 'react';
import type { FollowUpController } from './useFollowUpController.ts';

export interface ChatFollowUpControls extends FollowUpController {
  showDetails: () => void;
  editSchedule: () => void;
  confirmDelete: () => void;
  /** Reads it again, and builds the open dialogs anew from the answer. */
  reload: () => void;
}

export const FollowUpContext = createContext<ChatFollowUpControls | undefined>(undefined);

/** Nothing outside a `FollowUpProvider`. */
export const useChatFollowUp = () => useContext(FollowUpContext);
