import { type Answer, apiRequest } from './apiRequest.ts';
import { serverPath } from './serverPath.ts';

export type AiKeyName = 'deepseek' | 'deepgram' | 'mojeek';

/** The assistant's providers as the administrator sets them. Saved keys are never part of it. */
export interface AiAdminSettings {
  /** Whether the server has the encryption key it needs to save provider keys. */
  can_store_key: boolean;
  deepseek_model: string;
  deepseek_configured: boolean;
  deepseek_stored_key: boolean;
  deepseek_stored_key_unreadable: boolean;
  deepgram_model: string;
  deepgram_configured: boolean;
  deepgram_stored_key: boolean;
  deepgram_stored_key_unreadable: boolean;
  mojeek_configured: boolean;
  mojeek_stored_key: boolean;
  mojeek_stored_key_unreadable: boolean;
  brave_configured: boolean;
  search_provider: 'mojeek' | 'brave' | 'yahoo';
}

export type AiAdminSettingsChange = Partial<
  Pick<AiAdminSettings, 'deepseek_model' | 'deepgram_model' | 'search_provider'> &
    Record<`${AiKeyName}_api_key`, string> &
    Record<`remove_${AiKeyName}_api_key`, true>
>;

export const aiSettingsPath = '/api/v1/ai/admin/settings';

export const getAiSettings = (signal?: AbortSignal) =>
  apiRequest<Answer<AiAdminSettings>>({ url: aiSettingsPath, method: 'GET', signal });

export const getAiApiKey = (key: AiKeyName) =>
  apiRequest<Answer<{ api_key: string }>>({
    url: serverPath`/api/v1/ai/admin/settings/keys/${key}`,
    method: 'GET',
  });
