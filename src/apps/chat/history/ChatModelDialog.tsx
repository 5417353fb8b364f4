/*
 * Lets the user pick another model for a chat from its row, and shows a failure in place of the
 * picker.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { FloatingFailure } from '../FloatingNotice.tsx';
import { ModelPicker } from '../models/ModelPicker.tsx';
import { useChatModelChoice } from '../models/useChatModelChoice.ts';
import type { ChatSession } from '../records.ts';

interface ChatModelDialogProps {
  chat: ChatSession;
  anchorId: string;
  onClose: () => void;
}

/** The picker closes as soon as a choice is sent. This dialog stays open until the choice is stored. */
export function ChatModelDialog({ chat, anchorId, onClose }: ChatModelDialogProps) {
  const { models, choice, busy, error, dismissError, change } = useChatModelChoice(chat, chat.id);
  const [isPicking, setPicking] = useState(true);
  // All three must hold: closing with the picker alone would unmount this dialog and lose a
  // failure that comes later.
  const isDone = !isPicking && !busy && !error;
  // Lets the effect call the latest `onClose` without running again whenever the parent passes a
  // new function.
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (isDone) close();
  }, [isDone]);

  const dismiss = () => {
    dismissError();
    onClose();
  };

  // Stays until dismissed, which clears the error and closes the dialog.
  if (error) return <FloatingFailure onDismiss={dismiss}>{error}</FloatingFailure>;
  return (
    <ModelPicker
      models={models}
      choice={choice}
      busy={busy || chat.status === 'working'}
      initiallyOpen
      anchor={document.getElementById(anchorId) ?? undefined}
      onChange={change}
      onClose={() => setPicking(false)}
    />
  );
}
