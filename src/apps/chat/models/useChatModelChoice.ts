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

  const requested = chatId ? { ...chat, thinking: chat?.thinking ?? 'medium' } : newChoice;
  const choice: ModelChoice = {
    model_id: effectiveModel(models, requested?.model_id)?.id ?? '',
    thinking: requested?.thinking ?? defaultThinking,
  };
  // If the user has left the chat, the shell reports it.
  const isOfThis = saving.variables?.chat === chatId;
  const isSending = isOfThis && saving.isPending;
  const failure = useFailureText(saving, 'Unable to change the model. Try again.', isOfThis);

  return {
    models,
    choice,
    /** A choice that the server may not have yet: it is sent before the next message. */
    newChoice: isSending ? saving.variables.choice : newChoice,
    busy: useIsBusy(isSending && saving),
    error: isOfThis ? failure : undefined,
    dismissError: saving.reset,
    change(choice: ModelChoice) {
      if (chatId) saving.mutate({ chat: chatId, choice });
      else setNewChoice(choice);
    },
  };
}
