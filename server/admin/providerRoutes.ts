/*
 * Lets administrators read and change the provider settings, the keys and the list of chat models.
 * A change of settings is merged with what is stored, checked as a whole and saved at once.
 * Answers tell only the state of each key, except for the one route that returns a key in plain
 * text.
 */
import * as z from 'zod/mini';
import { adminsOnly, found, Refusal, type Routes } from '../family.ts';
import { readBody } from '../requests.ts';
import {
  chatModelRecords,
  chatModels,
  keyNames,
  settingsOf,
  settingsRecords,
  storedSettings,
} from './providers.ts';

/** The assistant's providers: their models, their keys, and the models that users can select. */
export const providerRoutes: Routes = (api, services) => {
  const { store, vault } = services;
  const answer = () => settingsOf(services);
  // Stands ahead of the routes so that it runs before each of them.
  api.use(adminsOnly);

  api.get('/', (c) => c.json({ data: answer() }));
  api.put('/', async (c) => {
    const change = await readBody(c, settingsBody);
    const stored = storedSettings(store);
    // Copied because `stored` may be the shared first settings, which the loop below would
    // otherwise alter.
    const keys = { ...stored.keys };
    for (const name of keyNames) {
      const key = change[`${name}_api_key`];
      // Removal comes first, so a request that both removes and sends a key ends with the new one.
      if (change[`remove_${name}_api_key`]) delete keys[name];
      if (key) keys[name] = vault.lock(key);
    }
    if (change.search_provider === 'brave') {
      throw new Refusal(409, 'Brave needs an API key configured on the server.');
    }
    // Looks at the keys as they will be after this change, so a Mojeek key and the choice of
    // Mojeek can come in one request. A refusal leaves everything unsaved, keys included.
    if (change.search_provider === 'mojeek' && !keys.mojeek) {
      throw new Refusal(409, 'Add a Mojeek API key to use Mojeek.');
    }
    settingsRecords(store).save('all', {
      keys,
      deepseek_model: change.deepseek_model ?? stored.deepseek_model,
      deepgram_model: change.deepgram_model ?? stored.deepgram_model,
      search_provider: change.search_provider ?? stored.search_provider,
    });
    return c.json({ data: answer() });
  });
  api.get('/keys/:name', (c) => {
    // Compared with the known names, so an inherited property such as `constructor` is never
    // looked up among the keys.
    const name = found(
      keyNames.find((known) => known === c.req.param('name')),
      'Key',
    );
    const locked = found(storedSettings(store).keys[name], 'Key');
    const key = vault.unlock(locked);
    if (key === null) throw new Refusal(409, 'The saved API key cannot be read.');
    // Keeps the plain key out of browser and proxy caches.
    c.header('Cache-Control', 'no-store');
    return c.json({ data: { api_key: key } });
  });

  api.get('/chat-models', (c) => c.json({ data: chatModels(store) }));
  api.put('/chat-models', async (c) => {
    const { models } = await readBody(c, modelsBody);
    const defaults = models.filter((model) => model.default);
    // An empty list fails as well, having no default. The list that passes replaces the saved one.
    if (defaults.length !== 1 || !defaults[0]?.enabled) {
      throw new Refusal(422, 'Choose exactly one enabled default.');
    }
    chatModelRecords(store).save('all', { models });
    return c.json({ data: models });
  });
};

/**
 * Trims before measuring, so a text of spaces is refused.
 */
const filled = z.string().check(z.trim(), z.minLength(1, 'This text is missing'));
/**
 * False is refused: to keep a key, leave the field out.
 */
const yes = z.literal(true);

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
