import { useState } from 'react';
import type { ModelChoice } from '#/api/chatModels.ts';
import { useFailureText } from '#/api/failureView.ts';
import { useIsBusy } from '#/api/waiting.ts';
import type { ChatSession } from '../records.ts';
import { useChatModels, useSetChatModel } from './client.ts';
import { effectiveModel } from './records.ts';

export type ChatModelChoice = ReturnType<typeof useChatModelChoice>;

/** A chat's model and thinking level, stored on the server, or on this screen until the chat exists. */
export function useChatModelChoice(
  chat: ChatSession | undefined,
  chatId: string | null,
  defaultThinking: ModelChoice['thinking'] = 'medium',
) {
  const models = useChatModels().data ?? [];
  const saving = useSetChatModel();
  const [newChoice, setNewChoice] = useState<ModelChoice | null>(null);
  if (chatId && newChoice) setNewChoice(null);

  // If the user has left the chat, the shell reports it.
  const isOfThis = saving.variables?.chat === chatId;
  const isSending = isOfThis && saving.isPending;
  /** The server may not have it yet. */
  const chosen = isSending ? saving.variables.choice : newChoice;
  const stored = chatId ? { ...chat, thinking: chat?.thinking ?? 'medium' } : undefined;
  const requested = chosen ?? stored;
  const choice: ModelChoice = {
    model_id: effectiveModel(models, requested?.model_id)?.id ?? '',
    thinking: requested?.thinking ?? defaultThinking,
  };
  const failure = useFailureText(saving, 'Unable to change the model. Try again.', isOfThis);

  return {
    models,
    choice,
    /** It is sent before the next message. */
    newChoice: chosen,
    busy: useIsBusy(isSending && saving),
    error: isOfThis ? failure : undefined,
    dismissError: saving.reset,
    change(choice: ModelChoice) {
      if (chatId) saving.mutate({ chat: chatId, choice });
      else setNewChoice(choice);
    },
  };
}
