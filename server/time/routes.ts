/*
 * Maps the HTTP paths for time tracking to a `Tracker` and to the reports. A handler reads its
 * input through a schema, opens a tracker for the signed-in user and wraps the result in `data`.
 * The rules about overlaps, revisions and names are kept by the tracker, which throws a `Refusal`
 * that the handlers let pass.
 */
import { daysFromTo, zoneOf } from '../days.ts';
import { found, Refusal, type Request, type Routes } from '../family.ts';
import { readBody, readQuery, userOf } from '../requests.ts';
import * as body from './bodies.ts';
import { reportOf, timelineOf } from './reports.ts';
import { Tracker } from './tracker.ts';

export const timeRoutes: Routes = (api, services) => {
  // A tracker is made for each request and bound to its user, so an id from the path is looked up
  // among that user's records.
  const mine = (c: Request) => new Tracker(services, userOf(c));
  // Reads the body a second time, only for its revision. The schemas for entries and rules don't
  // include it, because they also serve creation, where there is none yet.
  const revisionOf = async (c: Request) => (await readBody(c, body.revision)).revision;
  const daysOf = (c: Request) => {
    const { start, end } = readQuery(c, body.range);
    // The same day twice is allowed.
    if (end < start) throw new Refusal(422, 'The last day lies before the first.');
    return daysFromTo(start, end);
  };

  api.get('/categories', (c) => c.json({ data: mine(c).categories() }));
  api.post('/categories', async (c) =>
    c.json({ data: mine(c).addCategory(await readBody(c, body.newCategory)) }, 201),
  );
  // This is a POST because resolving a path creates the parts of it that don't exist.
  api.post('/categories/resolve', async (c) =>
    c.json({ data: mine(c).resolve((await readBody(c, body.categoryPath)).path) }),
  );
  api.patch('/categories/:id', async (c) =>
    c.json({
      data: mine(c).changeCategory(c.req.param('id'), await readBody(c, body.changedCategory)),
    }),
  );

  // There is at most one running entry, since the tracker refuses a second. Without one, the
  // answer is null and not an error.
  api.get('/entries/running', (c) =>
    c.json({
      data:
        mine(c)
          .entries.list()
          .find((entry) => !entry.ended_at) ?? null,
    }),
  );
  api.post('/entries', async (c) =>
    c.json({ data: mine(c).addEntry(await readBody(c, body.entry)) }, 201),
  );
  api.patch('/entries/:id', async (c) =>
    c.json({
      data: mine(c).changeEntry(
        c.req.param('id'),
        await readBody(c, body.entry),
        await revisionOf(c),
      ),
    }),
  );
  api.post('/entries/:id/stop', (c) => c.json({ data: mine(c).stopEntry(c.req.param('id')) }));
  api.delete('/entries/:id', (c) => {
    const { entries } = mine(c);
    // `found` comes first, so an unknown id is refused before anything is removed.
    entries.remove(found(entries.get(c.req.param('id')), 'Entry').id);
    return c.body(null, 204);
  });

  api.get('/report', (c) => c.json({ data: reportOf(mine(c), daysOf(c), zoneOf(c, services)) }));
  api.get('/timeline', (c) =>
    c.json({ data: timelineOf(mine(c), daysOf(c), zoneOf(c, services)) }),
  );
  // The app id is passed in the query. An app without an icon is refused just like an unknown app.
  api.get('/apps/icon', (c) => {
    const app = mine(c).apps.get(c.req.query('app_id') ?? '');
    const picture = Buffer.from(found(app?.icon?.png, 'Icon'), 'base64');
    return c.body(new Uint8Array(picture), 200, { 'Content-Type': 'image/png' });
  });

  api.get('/rules', (c) => c.json({ data: mine(c).rulesInOrder() }));
  api.post('/rules', async (c) =>
    c.json({ data: mine(c).addRule(await readBody(c, body.rule)) }, 201),
  );
  api.put('/rules/order', async (c) =>
    c.json({ data: mine(c).orderRules((await readBody(c, body.order)).ids) }),
  );
  api.patch('/rules/:id', async (c) =>
    c.json({
      data: mine(c).changeRule(
        c.req.param('id'),
        await readBody(c, body.rule),
        await revisionOf(c),
      ),
    }),
  );
  api.delete('/rules/:id', (c) => {
    const { rules } = mine(c);
    // The positions of the other rules stay as they are. A gap does no harm, because only their
    // order counts.
    rules.remove(found(rules.get(c.req.param('id')), 'Rule').id);
    return c.body(null, 204);
  });

  // Takes the device out of its record, so that the hash of its key isn't sent along.
  api.get('/devices', (c) =>
    c.json({
      data: mine(c)
        .devices.list()
        .map(({ device }) => device),
    }),
  );
  // This answer is the only one that contains the device's key, as just its hash is stored.
  api.post('/devices', async (c) =>
    c.json({ data: mine(c).addDevice(await readBody(c, body.device)) }, 201),
  );
  // The device stays in the list with the time at which it was revoked.
  api.delete('/devices/:id', (c) => {
    mine(c).revokeDevice(c.req.param('id'));
    return c.body(null, 204);
  });
};
