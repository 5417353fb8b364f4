import { type Answer, apiRequest } from './apiRequest.ts';

/** A model that people can choose in chat. */
export interface ChatModel {
  id: string;
  label: string;
  provider: string;
  /** The provider's own name for it. */
  provider_model: string;
  enabled: boolean;
  /** Used by chats that name no model. */
  default: boolean;
}

export const thinkingLevels = ['off', 'medium', 'high'] as const;

/** The model that a chat uses, and how hard it thinks. */
export interface ModelChoice {
  model_id: string;
  thinking: (typeof thinkingLevels)[number];
}

export const adminModelsPath = '/api/v1/ai/admin/settings/chat-models';

/** The available models; `forAdmin` includes the disabled ones. */
export const listChatModels = (forAdmin = false, signal?: AbortSignal) =>
  apiRequest<Answer<ChatModel[]>>({
    url: forAdmin ? adminModelsPath : '/api/v1/ai/chat/models',
    method: 'GET',
    signal,
  });
