/*
 * Connects the HTTP paths to the follow-up of the chat in the path and to the planner. Handlers
 * that take input check it against a schema first, and those that change a follow-up then compare
 * revisions before acting. Requests for the list of chats or for the runs also set due runs going.
 */
import type { Request, Routes } from '../../family.ts';
import { readBody, readQuery, userOf } from '../../requests.ts';
import { actionBody, followUpBody, revisionQuery, scheduleBody } from './bodies.ts';
import { startDueRuns } from './dueRuns.ts';
import { FollowUp } from './followUps.ts';
import { planOf } from './schedule.ts';

export const followUpRoutes: Routes = (api, services) => {
  const followUp = (c: Request) => new FollowUp(services, userOf(c), c.req.param('chat') ?? '');
  const path = '/sessions/:chat/follow-up';

  // This must stay ahead of the handler for the runs below, so that its answer already shows what
  // was queued or started.
  api.on('GET', ['/sessions', `${path}/runs`], async (c, next) => {
    await services.store.inTurn(() => startDueRuns(services, userOf(c)));
    return next();
  });
  api.get(path, (c) => c.json({ data: followUp(c).find() ?? null }));
  api.get(`${path}/runs`, (c) => c.json({ data: followUp(c).runs() }));
  api.put(path, async (c) => {
    const body = await readBody(c, followUpBody);
    // The body has been awaited by now, and the comparison and the write follow without another
    // await, so no other request can slip in between them.
    return c.json({ data: followUp(c).from(body.expected_revision).save(body) });
  });
  api.delete(path, (c) => {
    const { expected_revision } = readQuery(c, revisionQuery);
    return c.json({ data: followUp(c).from(expected_revision).remove() });
  });
  api.post(`${path}/actions`, async (c) => {
    const { action, expected_revision } = await readBody(c, actionBody);
    return c.json({ data: followUp(c).from(expected_revision).act(action) });
  });
  // A preview stores nothing and needs no chat.
  api.post('/follow-ups/preview', async (c) => {
    const schedule = await readBody(c, scheduleBody);
    return c.json({ data: planOf(schedule, services.now().toISOString()) });
  });
};
