/*
 * Connects the HTTP API to the notebook: a handler validates its input, opens the notebook of the
 * signed-in user, calls one method there and wraps the result in data, or answers 204 when there
 * is nothing to return. Errors are not caught here; the notebook and the body reader throw them as
 * refusals.
 */
import { Refusal, type Request, type Routes } from '../family.ts';
import { readBody, readQuery, userOf } from '../requests.ts';
import * as body from './bodies.ts';
import { Notes } from './notes.ts';

export const notesRoutes: Routes = (api, services) => {
  // Made anew for each request; the pages themselves live in the shared store.
  const mine = (c: Request) => new Notes(services, userOf(c));

  // The space in the path must be the user's own id. The routes without a space need no such
  // check, since mine picks the notebook by the signed-in user.
  api.use('/spaces/:space/*', (c, next) => {
    if (c.req.param('space') !== userOf(c)) throw new Refusal(404, 'Notebook not found');
    return next();
  });
  // Without the trash parameter this lists the live pages.
  api.get('/spaces/:space/notebook', (c) =>
    c.json({ data: mine(c).list(readQuery(c, body.listing).trash === 'true') }),
  );
  api.post('/spaces/:space/notes', async (c) =>
    c.json({ data: mine(c).addPage(await readBody(c, body.newPage)) }, 201),
  );
  api.post('/search', async (c) => {
    const { query, limit } = await readBody(c, body.search);
    return c.json({ data: mine(c).search(query, limit) });
  });

  api.delete('/entries/:id', (c) => {
    mine(c).trash(c.req.param('id'));
    return c.body(null, 204);
  });
  api.post('/entries/:id/recover', (c) => {
    mine(c).recover(c.req.param('id'));
    return c.body(null, 204);
  });
  api.put('/entries/:id/move', async (c) => {
    mine(c).move(c.req.param('id'), (await readBody(c, body.move)).new_parent_id);
    return c.body(null, 204);
  });
  api.put('/entries/:id/icon', async (c) => {
    const { icon, color } = await readBody(c, body.decoration);
    // A body without color passes undefined, which keeps the page's current color.
    mine(c).setIcon(c.req.param('id'), icon, color);
    return c.body(null, 204);
  });
  api.get('/entries/:id/links', (c) => c.json({ data: mine(c).links(c.req.param('id')) }));
  api.get('/entries/:id/backlinks', (c) => c.json({ data: mine(c).backlinks(c.req.param('id')) }));

  api.get('/documents/:id/draft', (c) => c.json({ data: mine(c).draft(c.req.param('id')) }));
  api.put('/documents/:id/draft', async (c) => {
    // What remains is the title and body to store.
    const { expected_version, ...content } = await readBody(c, body.draft);
    return c.json({ data: mine(c).saveDraft(c.req.param('id'), content, expected_version) });
  });
  api.post('/documents/:id/checkpoint', async (c) => {
    const { expected_version } = await readBody(c, body.checkpoint);
    const revision_number = mine(c).checkpoint(c.req.param('id'), expected_version);
    return c.json({ data: { revision_number } });
  });
  api.get('/documents/:id/revisions', (c) =>
    c.json({ data: mine(c).revisions(c.req.param('id')) }),
  );
  api.post('/documents/:id/restore', async (c) => {
    const { revision_id } = await readBody(c, body.restore);
    return c.json({ data: mine(c).restore(c.req.param('id'), revision_id) });
  });
};
