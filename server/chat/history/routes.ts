/*
 * Connects search, edits and undo to HTTP. A single edit and a batch edit both end in changeChats
 * and answer with a batch_id, which the undo route takes to restore the earlier values. The
 * schemas at the end decide which fields a client may send.
 */
import * as z from 'zod/mini';
import type { Routes } from '../../family.ts';
import { readBody, readQuery, userOf } from '../../requests.ts';
import * as field from '../../schemas.ts';
import { changeChats, undoChange } from './changes.ts';
import { searchChats } from './search.ts';

/** Searching and organising chats. */
export const historyRoutes: Routes = (api, services) => {
  api.get('/sessions', async (c, next) => {
    const { q = '', project_id, unfiled } = readQuery(c, searchQuery);
    // Without a search text the request goes on to the next handler that matches this path.
    if (!q.trim()) return next();
    // Null selects chats without a project and undefined selects all chats, so unfiled=true wins
    // over a project_id sent along with it.
    const place = unfiled === 'true' ? null : project_id;
    const data = searchChats(
      services.store,
      userOf(c),
      q.trim(),
      (chat) => place === undefined || chat.project_id === place,
    );
    return c.json({ data });
  });
  api.patch('/sessions/:chat', async (c) => {
    const change = await readBody(c, patchBody);
    const batch_id = changeChats(services, userOf(c), [c.req.param('chat')], change);
    return c.json({ data: { batch_id } });
  });
  api.post('/sessions/batch', async (c) => {
    // Whatever is left after taking out the ids is the change itself.
    const { session_ids, ...change } = await readBody(c, batchBody);
    return c.json({ data: { batch_id: changeChats(services, userOf(c), session_ids, change) } });
  });
  api.post('/batches/:id/undo', (c) => {
    undoChange(services, userOf(c), c.req.param('id'));
    return c.body(null, 204);
  });
};

const searchQuery = z.object({
  q: z.optional(field.text(1000)),
  project_id: z.optional(z.string()),
  unfiled: z.optional(z.enum(['true', 'false'])),
});

/**
 * A client can't set working: apply derives it from the chat's current run when done is requested.
 */
const filing = {
  status: z.optional(z.enum(['done', 'settled', 'archived'])),
  project_id: z.optional(z.nullable(z.string())),
};
const patchBody = z.object({
  ...filing,
  title: z.optional(field.name(255)),
  pinned: z.optional(z.boolean()),
});
/**
 * Title and pinned can be changed for one chat at a time only, and an empty list of ids is
 * rejected.
 */
const batchBody = z.object({ ...filing, session_ids: z.array(z.string()).check(z.minLength(1)) });
