/*
 * Reads and changes the assistant's settings, which live in two server-wide records, each under
 * the key `all`. API keys pass through the vault: they are locked before saving, and the settings
 * answer tells only whether each one is stored and readable. A single route unlocks a key and
 * sends it back. Until something is saved, the constants below stand in for the records, so a new
 * store already has working defaults.
 */
import * as z from 'zod/mini';
import type { AiAdminSettings, AiKeyName } from '#/api/aiAdmin.ts';
import type { ChatModel } from '#/api/chatModels.ts';
import { adminsOnly, type Family, found, Refusal, readBody, type Services } from './family.ts';
import type { Store } from './store.ts';

/** The assistant's providers: their models, their keys and the models that people can choose. */
export const adminProviders: Family = {
  name: 'ai/admin/settings',
  routes: (api, services) => {
    const { store, vault } = services;
    // Reads the store again on each call, so the answer to a PUT shows what was really saved.
    const answer = () => settingsOf(services);
    // Hono runs handlers in the order they are added, so this has to come before the routes it
    // guards.
    api.use(adminsOnly);

    api.get('/', (c) => c.json({ data: answer() }));
    api.put('/', async (c) => {
      const change = await readBody(c, settingsBody);
      const stored = storedSettings(store);
      // A copy, because the lines below delete and assign: without it they could change the shared
      // `firstSettings.keys`.
      const keys = { ...stored.keys };
      for (const name of keyNames) {
        const key = change[`${name}_api_key`];
        // Removal comes first, so a request that both removes and sends a key ends with the new
        // one.
        if (change[`remove_${name}_api_key`]) delete keys[name];
        if (key) keys[name] = vault.lock(key);
      }
      if (change.search_provider === 'brave') {
        throw new Refusal(409, 'Brave needs an API key configured on the server.');
      }
      // Looks at the keys as this request leaves them: sending a Mojeek key and choosing Mojeek
      // together works, removing the key while choosing it is refused. Nothing has been saved at
      // this point.
      if (change.search_provider === 'mojeek' && !keys.mojeek) {
        throw new Refusal(409, 'Add a Mojeek API key to use Mojeek.');
      }
      // The whole record is replaced, so each field that the request leaves out is carried over
      // from the stored one.
      settingsRecords(store).save('all', {
        keys,
        deepseek_model: change.deepseek_model ?? stored.deepseek_model,
        deepgram_model: change.deepgram_model ?? stored.deepgram_model,
        search_provider: change.search_provider ?? stored.search_provider,
      });
      return c.json({ data: answer() });
    });
    api.get('/keys/:name', (c) => {
      // Only a name from `keyNames` gets through, which also narrows the type for the lookup
      // below.
      const name = found(
        keyNames.find((known) => known === c.req.param('name')),
        'Key',
      );
      const locked = found(storedSettings(store).keys[name], 'Key');
      const key = vault.unlock(locked);
      if (key === null) throw new Refusal(409, 'The saved API key cannot be read.');
      // Keeps browsers and proxies from storing an answer that holds a key in plain text.
      c.header('Cache-Control', 'no-store');
      return c.json({ data: { api_key: key } });
    });

    api.get('/chat-models', (c) => c.json({ data: chatModels(store) }));
    api.put('/chat-models', async (c) => {
      const { models } = await readBody(c, modelsBody);
      // Two defaults, none, or one that is switched off are all refused, because new chats take
      // their model from the default.
      const defaults = models.filter((model) => model.default);
      if (defaults.length !== 1 || !defaults[0]?.enabled) {
        throw new Refusal(422, 'Choose exactly one enabled default.');
      }
      chatModelRecords(store).save('all', { models });
      return c.json({ data: models });
    });
  },

  // Only DeepSeek gets a key here, so the sample shows both a configured provider and ones without
  // a key.
  sample: ({ store, vault }) => {
    settingsRecords(store).save('all', {
      ...firstSettings,
      keys: { deepseek: vault.lock('sk-sample-key-that-opens-nothing') },
    });
  },
};

/** The models that people can choose, with those that are switched off. */
export const chatModels = (store: Store): ChatModel[] =>
  chatModelRecords(store).get('all')?.models ?? firstModels;

/**
 * The shape of the saved record: the settings that are sent out, plus the locked keys that are
 * not.
 */
interface StoredSettings
  extends Pick<AiAdminSettings, 'deepseek_model' | 'deepgram_model' | 'search_provider'> {
  /** Locked. */
  keys: Partial<Record<AiKeyName, string>>;
}

/**
 * The literal types matter: they let `${name}_api_key` be checked against the fields of
 * `settingsBody`. A new key needs its fields there and in `settingsOf` too.
 */
const keyNames = ['deepseek', 'deepgram', 'mojeek'] as const;

const firstSettings: StoredSettings = {
  deepseek_model: 'deepseek-flash',
  deepgram_model: 'nova-3',
  search_provider: 'yahoo',
  keys: {},
};

/**
 * Only the first row becomes the default, which meets the rule that the PUT route enforces for
 * later lists.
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

const settingsRecords = (store: Store) => store.records<StoredSettings>('ai-settings', 'server');
const storedSettings = (store: Store) => settingsRecords(store).get('all') ?? firstSettings;
const chatModelRecords = (store: Store) =>
  store.records<{ models: ChatModel[] }>('chat-models', 'server');

/**
 * Turns the stored record into the answer. For each provider, a key that is stored but can't be
 * unlocked is reported as unreadable rather than as configured.
 */
function settingsOf({ store, vault }: Services): AiAdminSettings {
  // Takes the keys out of the spread, so that not even their locked form reaches the answer.
  const { keys, ...settings } = storedSettings(store);
  const isStored = (name: AiKeyName) => keys[name] !== undefined;
  const isReadable = (name: AiKeyName) => vault.unlock(keys[name] ?? '') !== null;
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

/**
 * Trims before it measures, so a text of spaces alone is refused.
 */
const filled = z.string().check(z.trim(), z.minLength(1, 'This text is missing'));
/**
 * A removal flag is either absent or true; false is refused.
 */
const yes = z.literal(true);

/**
 * Every field is optional, so a screen can send just the one it changes.
 */
const settingsBody = z.partial(
  z.object({
    deepseek_model: filled,
    deepgram_model: filled,
    search_provider: z.enum(['mojeek', 'brave', 'yahoo']),
    deepseek_api_key: filled,
    deepgram_api_key: filled,
    mojeek_api_key: filled,
    remove_deepseek_api_key: yes,
    remove_deepgram_api_key: yes,
    remove_mojeek_api_key: yes,
  }),
);

const modelsBody = z.object({
  models: z.array(
    z.object({
      id: filled,
      label: filled.check(z.maxLength(120, 'This name is too long')),
      provider: z.string(),
      provider_model: filled,
      enabled: z.boolean(),
      default: z.boolean(),
    }),
  ),
});
