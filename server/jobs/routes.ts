/*
 * Turns HTTP requests about a job search into calls on the store and wraps the results as JSON
 * under data. The handlers keep no state between requests: they build a Roles, Companies or
 * LookingFor for the user of the request, so one user's records are reached through that user's
 * own objects. Input passes through a schema from bodies.ts before the changing method is called,
 * and the view functions then shape what goes out. Changes with nothing to show, such as deletions
 * and reorderings, answer 204 with no body.
 */
import { chatFilesOf } from '../chat/files.ts';
import { dayIn, zoneOf } from '../days.ts';
import { found, Refusal, type Request, type Routes } from '../family.ts';
import { readBody, readQuery, userOf } from '../requests.ts';
import * as body from './bodies.ts';
import { Companies } from './companies.ts';
import { companiesPage, drawLogo, wholeCompany } from './companyViews.ts';
import { LookingFor } from './lookingFor.ts';
import { Roles, type StoredRole, standingOf } from './roles.ts';
import { findByName, listedRole, overviewOf, rolesByStanding, wholeRole } from './roleViews.ts';

/**
 * A path without :uuid would give an empty string here, so call this just from handlers whose path
 * names it.
 */
const idOf = (c: Request) => c.req.param('uuid') ?? '';

export const roleRoutes: Routes = (api, services) => {
  const mine = (c: Request) => new Roles(services.store, userOf(c));
  // The role is passed in after its change has been made, so the view, which gets a new Roles
  // object, is built from the state after the write.
  const answer = (c: Request, role: StoredRole) => c.json({ data: wholeRole(mine(c), role) });

  api.get('/overview', (c) => {
    // A date in the query wins. Without one, today is worked out in the zone found for the
    // request, because the server's own date may differ from the user's.
    const today = readQuery(c, body.dayQuery).date ?? dayIn(services.now(), zoneOf(c, services));
    return c.json({ data: overviewOf(mine(c), today) });
  });
  api.get('/find', (c) => {
    const { q, limit } = readQuery(c, body.findQuery);
    return c.json({ data: findByName(mine(c), q, limit) });
  });
  api.get('/roles', (c) => c.json({ data: rolesByStanding(mine(c)) }));
  api.get('/jobs', (c) => {
    const roles = mine(c);
    const url = c.req.query('url');
    // An empty url counts as none and lists all roles.
    const matches = url ? roles.withAddress(url) : roles.list();
    // The page holds at most 25 roles while total counts all matches: 40 matches give total 40 and
    // 25 items.
    const page_items = matches.slice(0, 25).map((role) => listedRole(roles, role));
    // Counted over all of the user's roles, not over the matches, so a url filter doesn't change
    // the number.
    const pending = roles.list().filter((role) => standingOf(role) === 'to_decide').length;
    return c.json({ data: { page: { total: matches.length, page_items }, counts: { pending } } });
  });

  api.get('/jobs/:uuid', (c) => answer(c, mine(c).get(idOf(c))));
  api.patch('/jobs/:uuid', async (c) =>
    answer(c, mine(c).change(idOf(c), await readBody(c, body.roleChange))),
  );
  // Ends in the same change call as the route above; the schema alone decides which fields may
  // come in here.
  api.patch('/jobs/:uuid/application', async (c) =>
    answer(c, mine(c).change(idOf(c), await readBody(c, body.applicationChange))),
  );
  api.post('/jobs/:uuid/stage', async (c) => {
    const { to_stage, on } = await readBody(c, body.stageMove);
    return answer(c, mine(c).moveTo(idOf(c), to_stage, on));
  });
  // A close with the reason fixed to 'dismissed'; the route below takes the reason from the body.
  api.post('/jobs/:uuid/dismiss', async (c) =>
    answer(c, mine(c).close(idOf(c), 'dismissed', (await readBody(c, body.onDay)).on)),
  );
  api.post('/jobs/:uuid/close', async (c) => {
    const { reason, on } = await readBody(c, body.closing);
    return answer(c, mine(c).close(idOf(c), reason, on));
  });
  api.post('/jobs/:uuid/reopen', async (c) =>
    answer(c, mine(c).reopen(idOf(c), (await readBody(c, body.onDay)).on)),
  );
  api.post('/jobs/:uuid/next-action/done', async (c) =>
    answer(c, mine(c).finishStep(idOf(c), (await readBody(c, body.onDate)).date)),
  );
  api.post('/jobs/:uuid/next-action/snooze', async (c) =>
    answer(c, mine(c).snoozeStep(idOf(c), (await readBody(c, body.onDate)).date)),
  );
  // Answers with what addEvent returns, not with the whole role as the routes above do.
  api.post('/jobs/:uuid/events', async (c) =>
    c.json({ data: mine(c).addEvent(idOf(c), await readBody(c, body.newEvent)) }, 201),
  );
  api.post('/jobs/:uuid/files', async (c) => {
    const { file_id, tailoring } = await readBody(c, body.newFile);
    // The file must already be among the user's own chat files. Its name is read from there, so
    // the request can't set it.
    const { name } = found(chatFilesOf(services.store, userOf(c)).get(file_id), 'File');
    const created_at = services.now().toISOString();
    const file = { file_id, name, tailoring, created_at, made_by: 'you' } as const;
    return c.json({ data: mine(c).addFile(idOf(c), file) }, 201);
  });
};

export const companyRoutes: Routes = (api, { store }) => {
  const roles = (c: Request) => new Roles(store, userOf(c));
  const mine = (c: Request) => new Companies(store, userOf(c));

  api.get('/companies', (c) => {
    // queries() gives a list of values for each parameter. The single q has to come after the
    // spread to replace its list: ?q=wind gives 'wind' and not ['wind'].
    const filters = { ...c.req.queries(), q: c.req.query('q') ?? '' };
    return c.json({ data: companiesPage(roles(c), filters, readQuery(c, body.pageQuery)) });
  });
  // There is no PUT on /companies/:uuid, so "shelf" can't be mistaken for an id. Adding one would
  // make the order of the two routes matter.
  api.put('/companies/shelf', async (c) => {
    mine(c).move(await readBody(c, body.shelfMove));
    return c.body(null, 204);
  });
  api.get('/companies/:uuid', (c) =>
    c.json({ data: wholeCompany(roles(c), mine(c).get(idOf(c))) }),
  );
  api.patch('/companies/:uuid', async (c) => {
    const changed = mine(c).change(idOf(c), await readBody(c, body.companyChange));
    return c.json({ data: wholeCompany(roles(c), changed) });
  });
  api.delete('/companies/:uuid', (c) => {
    // Companies is told how many roles the user has at this company, so they are counted before
    // the removal is tried.
    mine(c).remove(idOf(c), roles(c).at(idOf(c)).length);
    return c.body(null, 204);
  });
  api.get('/companies/:uuid/logo', (c) => {
    // No image is read from the store: has_logo only says whether there is one, and the picture is
    // drawn from the company's name on each request.
    const { name, has_logo } = mine(c).get(idOf(c));
    if (!has_logo) throw new Refusal(404, 'Logo not found');
    return c.body(new Uint8Array(drawLogo(name)), 200, { 'Content-Type': 'image/png' });
  });
};

export const lookingForRoutes: Routes = (api, { store }) => {
  const mine = (c: Request) => new LookingFor(store, userOf(c));

  api.get('/profile', (c) => c.json({ data: mine(c).profile() }));
  api.put('/profile', async (c) =>
    c.json({ data: mine(c).changeProfile(await readBody(c, body.profileChange)) }),
  );
  api.post('/profile/corrections', async (c) =>
    c.json({ data: mine(c).keepCorrection(await readBody(c, body.newCorrection)) }, 201),
  );
  api.delete('/profile/corrections/:uuid', (c) => {
    mine(c).removeCorrection(idOf(c));
    return c.body(null, 204);
  });

  api.get('/flags', (c) => c.json({ data: mine(c).flags.list() }));
  api.post('/flags', async (c) =>
    c.json({ data: mine(c).addFlag(await readBody(c, body.newFlag)) }, 201),
  );
  api.patch('/flags/:uuid', async (c) =>
    c.json({ data: mine(c).changeFlag(idOf(c), await readBody(c, body.flagChange)) }),
  );
  api.delete('/flags/:uuid', (c) => {
    mine(c).removeFlag(idOf(c));
    return c.body(null, 204);
  });

  // Listing goes through Companies, which supplies the counts, while the routes below change the
  // rules through LookingFor.
  api.get('/rules', (c) => c.json({ data: new Companies(store, userOf(c)).rulesWithCounts() }));
  api.post('/rules', async (c) =>
    c.json({ data: mine(c).rules.add(await readBody(c, body.newRule)) }, 201),
  );
  api.patch('/rules/:uuid', async (c) =>
    c.json({ data: mine(c).rules.change(idOf(c), await readBody(c, body.ruleChange)) }),
  );
  api.delete('/rules/:uuid', (c) => {
    mine(c).rules.remove(idOf(c));
    return c.body(null, 204);
  });

  // Each name serves both as a path segment and as the property of LookingFor to reorder, so the
  // two must stay equal.
  for (const list of ['flags', 'rules'] as const) {
    api.put(`/${list}/order`, async (c) => {
      mine(c)[list].reorder((await readBody(c, body.order)).uuids);
      return c.body(null, 204);
    });
  }
};
