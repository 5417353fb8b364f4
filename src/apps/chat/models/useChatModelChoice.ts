import { useState } from 'react';
import type { ModelChoice } from '#/api/chatModels.ts';
import { useFailureText } from '#/api/failureView.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { useChatName } from '../client.ts';
import { useChatPatch } from '../history/client.ts';
import type { ChatSession } from '../records.ts';
import { useChatModels } from './client.ts';
import { effectiveModel } from './records.ts';

export type ChatModelChoice = ReturnType<typeof useChatModelChoice>;

/** A chat's model and thinking level, stored on the server, or on this screen until the chat exists. */
export function useChatModelChoice(
  chat: ChatSession | undefined,
  chatId: string | null,
  defaultThinking: ModelChoice['thinking'] = 'medium',
) {
  const models = useChatModels().data ?? [];
  const nameOf = useChatName();
  const saving = useChatPatch({
    waitsForReads: false,
    ifFailed: ({ id }) => `Unable to change the model of ${nameOf(id)}.`,
  });
  const [newChoice, setNewChoice] = useState<ModelChoice | null>(null);
  if (chatId && newChoice) setNewChoice(null);

  // If the user has left the chat, the shell reports it.
  const isOfThis = saving.variables?.id === chatId;
  const isSending = isOfThis && saving.isPending;
  const stored = chatId ? { ...chat, thinking: chat?.thinking ?? 'medium' } : undefined;
  const requested = isSending ? saving.variables : (newChoice ?? stored);
  const choice: ModelChoice = {
    model_id: effectiveModel(models, requested?.model_id)?.id ?? '',
    thinking: requested?.thinking ?? defaultThinking,
  };
  const failure = useFailureText(saving, 'Unable to change the model. Try again.', isOfThis);

  return {
    models,
    choice,
    /** It is sent before the next message: the server may not have it yet. */
    newChoice: isSending ? choice : newChoice,
    busy: useIsBusy(isSending && saving),
    error: isOfThis ? failure : undefined,
    dismissError: saving.reset,
    change(choice: ModelChoice) {
      if (chatId) saving.mutate({ id: chatId, ...choice });
      else setNewChoice(choice);
    },
  };
}
