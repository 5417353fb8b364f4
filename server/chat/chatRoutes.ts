/*
 * Lets users list, create and read their own chats, and choose the model for each. The routes
 * check the request and leave the storing to the functions of `chats.ts`.
 */
import * as z from 'zod/mini';
import { thinkingLevels } from '#/api/chatModels.ts';
import { chatModels } from '../admin/providers.ts';
import { Refusal, type Request, type Routes } from '../family.ts';
import { readBody, userOf } from '../requests.ts';
import {
  addChatEvent,
  changeChat,
  chatOf,
  chatsOf,
  createChat,
  eventsOf,
  messagesOf,
} from './chats.ts';
import { projectOf } from './projects/projects.ts';

/** The stored chats. */
export const chatRoutes: Routes = (api, services) => {
  const { store } = services;
  // Looks only among the user's own chats, so someone else's id gives the same 404 as an unknown
  // one.
  const chatIn = (c: Request) => chatOf(store, userOf(c), c.req.param('chat'));

  api.get('/sessions', (c) => {
    const chats = chatsOf(store, userOf(c)).list();
    // ISO stamps sort as text, so the newest change comes first.
    return c.json({ data: chats.sort((a, b) => (a.updated_at < b.updated_at ? 1 : -1)) });
  });
  api.post('/sessions', (c) => {
    const project_id = c.req.query('project_id') || null;
    if (project_id) projectOf(store, userOf(c), project_id);
    return c.json({ data: createChat(services, userOf(c), { project_id }) }, 201);
  });
  // `chatIn` runs before the list is read: an unknown chat is a 404 and not an empty list.
  api.get('/sessions/:chat/messages', (c) =>
    c.json({ data: messagesOf(store, userOf(c), chatIn(c).id).list() }),
  );
  api.get('/sessions/:chat/events', (c) =>
    c.json({ data: eventsOf(store, userOf(c), chatIn(c).id).list() }),
  );
  api.post('/sessions/:chat/read', (c) =>
    c.json({ data: changeChat(store, userOf(c), chatIn(c).id, { unread: false }) }),
  );
  api.put('/sessions/:chat/model', async (c) => {
    const choice = await readBody(c, modelBody);
    const chat = chatIn(c);
    // A model that is switched off is refused like an unknown one.
    const model = chatModels(store).find(({ id, enabled }) => enabled && id === choice.model_id);
    if (!model) throw new Refusal(422, 'This model is not on offer.');
    // Before the first message, choosing a model is not a switch.
    if (model.id !== chat.model_id && chat.preview) {
      // Stores the label itself, so renaming the model later leaves old entries as they were.
      const detail = { label: model.label };
      addChatEvent(services, userOf(c), chat.id, { kind: 'model', actor: 'user', detail });
    }
    // Saves the thinking level along with the model, but leaves `updated_at`, so the chat keeps
    // its place.
    return c.json({ data: changeChat(store, userOf(c), chat.id, choice) });
  });
};

const modelBody = z.object({ model_id: z.string(), thinking: z.enum(thinkingLevels) });
