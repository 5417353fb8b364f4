/*
 * Connects the web addresses of the watch app to the library and the catalogue. A handler first
 * has its input checked by a schema, then makes a library for the signed-in user, calls one
 * operation and wraps the result in a data field. Refusals are thrown further down and not caught
 * here.
 */
import type { Request, Routes } from '../family.ts';
import { pageOf, readBody, readQuery, userOf } from '../requests.ts';
import * as body from './bodies.ts';
import { searchCatalogue } from './catalogue.ts';
import { Library } from './library.ts';

export const watchRoutes: Routes = (api, services) => {
  // Made anew for each request, since a library holds one user and one fixed day.
  const mine = (c: Request) => new Library(services, userOf(c));

  api.get('/entries', (c) => {
    const library = mine(c);
    // The page is cut before entry() is called, so the next episode is worked out only for the
    // entries that are sent.
    const { page_items, ...page } = pageOf(c, library.matching(readQuery(c, body.filters)));
    return c.json({ data: { ...page, items: page_items.map(({ id }) => library.entry(id)) } });
  });
  api.get('/entries/:id', (c) => c.json({ data: mine(c).entry(c.req.param('id')) }));
  api.post('/entries', async (c) => {
    const { title } = await readBody(c, body.newTitle);
    return c.json({ data: mine(c).addByHand(title) }, 201);
  });
  api.put('/entries/:id', async (c) => {
    // The revision is split off because edit() spreads the remaining fields into the stored entry.
    const { expected_revision, ...edits } = await readBody(c, body.edits);
    return c.json({ data: mine(c).edit(c.req.param('id'), expected_revision, edits) });
  });
  api.delete('/entries/:id', async (c) => {
    const { expected_revision } = await readBody(c, body.revision);
    mine(c).remove(c.req.param('id'), expected_revision);
    return c.body(null, 204);
  });
  api.patch('/entries/:id/episodes', async (c) => {
    const { changes } = await readBody(c, body.episodeChanges);
    return c.json({ data: mine(c).changeEpisodes(c.req.param('id'), changes) });
  });
  api.post('/entries/:id/refresh', async (c) => {
    const { expected_revision } = await readBody(c, body.revision);
    return c.json({ data: mine(c).refresh(c.req.param('id'), expected_revision) });
  });
  api.post('/entries/:id/viewings', async (c) => {
    const { expected_revision, viewing } = await readBody(c, body.newViewing);
    return c.json({ data: mine(c).addViewing(c.req.param('id'), expected_revision, viewing) }, 201);
  });

  api.get('/providers', (c) => c.json({ data: { tmdb: { configured: true } } }));
  // Searches the catalogue alone, so it needs no library.
  api.get('/search', (c) =>
    c.json({ data: searchCatalogue(readQuery(c, body.search), services.now()) }),
  );
  api.post('/import', async (c) => {
    const { source, kind } = await readBody(c, body.titleToImport);
    return c.json({ data: mine(c).importTitle(source, kind) }, 201);
  });
  api.get('/calendar', (c) => c.json({ data: mine(c).calendar(readQuery(c, body.days)) }));
  // The query is read twice, once per schema: each object schema drops the keys it doesn't know,
  // so page and range don't disturb each other.
  api.get('/discover', (c) => {
    const { page } = readQuery(c, body.discoveryPage);
    return c.json({ data: mine(c).discover(readQuery(c, body.days), page) });
  });
};
