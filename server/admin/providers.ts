/*
 * Keeps the provider settings and chat models in one record each, with built-in values until the
 * first save. `settingsOf` turns the stored settings into what administrators see, replacing each
 * encrypted key with flags about its state.
 */
import type { AiAdminSettings, AiKeyName } from '#/api/aiAdmin.ts';
import type { ChatModel } from '#/api/chatModels.ts';
import type { Services } from '../family.ts';
import type { Store } from '../store.ts';

/** The models that users can select, including disabled ones. */
export const chatModels = (store: Store): ChatModel[] =>
  chatModelRecords(store).get('all')?.models ?? firstModels;

interface StoredSettings
  extends Pick<AiAdminSettings, 'deepseek_model' | 'deepgram_model' | 'search_provider'> {
  /** Encrypted. */
  keys: Partial<Record<AiKeyName, string>>;
}

/**
 * The settings route builds field names from these, such as `mojeek_api_key`. A new name therefore
 * needs its fields in that route's schema and in `settingsOf` too.
 */
export const keyNames = ['deepseek', 'deepgram', 'mojeek'] as const;

/**
 * Shared by all callers until settings are saved, so copy it before changing anything.
 */
export const firstSettings: StoredSettings = {
  deepseek_model: 'deepseek-flash',
  deepgram_model: 'nova-3',
  search_provider: 'yahoo',
  keys: {},
};

/**
 * Only the first model is the default, which fits the rule that a saved list has exactly one.
 */
const firstModels: ChatModel[] = [
  ['ostrel-fast', 'Ostrel Fast', 'deepseek-flash'] as const,
  ['ostrel-deep', 'Ostrel Deep', 'deepseek-v4-pro'] as const,
].map(([id, label, provider_model], index) => ({
  id,
  label,
  provider: 'deepseek',
  provider_model,
  enabled: true,
  default: index === 0,
}));

export const settingsRecords = (store: Store) =>
  store.records<StoredSettings>('ai-settings', 'server');
export const storedSettings = (store: Store) => settingsRecords(store).get('all') ?? firstSettings;
export const chatModelRecords = (store: Store) =>
  store.records<{ models: ChatModel[] }>('chat-models', 'server');

export function settingsOf({ store, vault }: Services): AiAdminSettings {
  // Takes the keys out, so that spreading the rest can't send them along.
  const { keys, ...settings } = storedSettings(store);
  const isStored = (name: AiKeyName) => keys[name] !== undefined;
  const isReadable = (name: AiKeyName) => vault.unlock(keys[name] ?? '') !== null;
  // A key that was saved but can't be unlocked is stored and unreadable, yet not configured. One
  // that was never saved is neither stored nor unreadable.
  return {
    ...settings,
    can_store_key: true,
    deepseek_configured: isReadable('deepseek'),
    deepseek_stored_key: isStored('deepseek'),
    deepseek_stored_key_unreadable: isStored('deepseek') && !isReadable('deepseek'),
    deepgram_configured: isReadable('deepgram'),
    deepgram_stored_key: isStored('deepgram'),
    deepgram_stored_key_unreadable: isStored('deepgram') && !isReadable('deepgram'),
    mojeek_configured: isReadable('mojeek'),
    mojeek_stored_key: isStored('mojeek'),
    mojeek_stored_key_unreadable: isStored('mojeek') && !isReadable('mojeek'),
    brave_configured: false,
  };
}
