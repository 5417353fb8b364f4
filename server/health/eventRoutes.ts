/*
 * Reads and writes events of different types through one set of routes. For a new event or an
 * edit, the route finds the rules of the type, and these validate the remaining fields and save.
 * Reading and deleting need no such rules, though a deletion still runs the cleanup of the type.
 */
import * as z from 'zod/mini';
import { found, Refusal, type Request } from '../family.ts';
import { readBody } from '../requests.ts';
import type { Health, HealthRoutes } from './area.ts';
import { findEvent, removeEvent, rulesOfType } from './events.ts';
import { checkRevision } from './refusals.ts';

// The other fields are validated by the area that owns the type.
const newEvent = z.object({
  type: z.enum(['episode', 'water', 'coffee', 'sleep', 'moment', 'level']),
});
const eventChange = z.object({ expected_revision: z.int() });

export const eventRoutes: HealthRoutes = (api, healthOf) => {
  api.post('/events', async (c) => {
    const { type } = await readBody(c, newEvent);
    const health = healthOf(c);
    const { create } = rulesOfType(health, type);
    // A known type can still lack `create`, if its area writes such events through its own routes.
    if (!create) throw new Refusal(422, 'An event of this type cannot be added here.');
    return c.json({ data: await create(health, c) }, 201);
  });

  api.get('/events/:event', (c) => c.json({ data: eventOfPath(healthOf(c), c) }));

  api.patch('/events/:event', async (c) => {
    const { expected_revision } = await readBody(c, eventChange);
    const health = healthOf(c);
    const event = eventOfPath(health, c);
    // Must come before `change`: `changeEvent` adds one to the revision it is given and compares
    // nothing itself.
    checkRevision(event, expected_revision);
    const { change } = rulesOfType(health, event.type);
    if (!change) throw new Refusal(422, 'An event of this type cannot be changed here.');
    return c.json({ data: await change(health, event, c) });
  });

  api.delete('/events/:event', (c) => {
    const health = healthOf(c);
    removeEvent(health, eventOfPath(health, c));
    return c.body(null, 204);
  });
};

const eventOfPath = (health: Health, c: Request) =>
  found(findEvent(health, c.req.param('event') ?? ''), 'Event');
