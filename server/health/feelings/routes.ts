/*
 * Connects the HTTP API for feelings to the functions that read and store them. Handlers validate
 * the body with a schema, build the `Health` of the request with `healthOf` and wrap their result
 * in `data`. `feelingsRoutes` serves what was recorded, `setupRoutes` the definitions behind it.
 * Adding something answers with 201, deleting with an empty 204.
 */
import { randomUUID } from 'node:crypto';
import type * as z from 'zod/mini';
import { found, type Request } from '../../family.ts';
import { readBody } from '../../requests.ts';
import type { Records } from '../../store.ts';
import type { Health, HealthRoutes } from '../area.ts';
import { findEvent } from '../events.ts';
import { dayOfPath, refuse, todayOf } from '../refusals.ts';
import * as body from './bodies.ts';
import { feelingDay } from './days.ts';
import { addMoment, addReading, latestReadings, replaceMoment } from './moments.ts';
import { changeReminders, remindersOf, saveLevel } from './reminders.ts';
import { setupOf, storedFeelings, storedLevels, storedOveralls, storedTags } from './stored.ts';
import { addDrawing, addStretch, removeStretch } from './stretches.ts';

export const feelingsRoutes: HealthRoutes = (api, healthOf) => {
  api.get('/feelings/latest', (c) => c.json({ data: latestReadings(healthOf(c)) }));

  api.get('/feelings/days/:day', (c) => c.json({ data: feelingDay(healthOf(c), dayOfPath(c)) }));

  api.put('/feelings/days/:day', async (c) => {
    const answer = await readBody(c, body.overall);
    const health = healthOf(c);
    const date = dayOfPath(c);
    // Dates in year-month-day form sort as text, so this comparison is chronological. Today itself
    // is accepted.
    if (date > todayOf(health)) refuse('day_in_future');
    // The date is the key, so a second answer for a day replaces the first. It is also stored as a
    // field, because the reminders read it from the list of answers.
    storedOveralls(health).save(date, { ...answer, date });
    return c.json({ data: answer });
  });

  api.post('/feelings/moments', async (c) => {
    const draft = await readBody(c, body.moment);
    return c.json({ data: addMoment(healthOf(c), draft) }, 201);
  });

  api.put('/feelings/moments/:moment', async (c) => {
    const draft = await readBody(c, body.moment);
    const health = healthOf(c);
    const event = findEvent(health, c.req.param('moment'));
    // All types of events share one list, so the uuid of a drink would be found too. It is treated
    // like an unknown uuid, and the drink isn't overwritten with a moment.
    const moment = found(event?.type === 'moment' ? event : undefined, 'Moment');
    return c.json({ data: replaceMoment(health, moment, draft) });
  });

  api.post('/feelings/readings', async (c) => {
    // `at` becomes the start of the event, so it must not end up in the details.
    const { at, ...details } = await readBody(c, body.reading);
    return c.json({ data: addReading(healthOf(c), details, at) }, 201);
  });

  api.post('/feelings/stretches', async (c) => {
    const stretch = await readBody(c, body.stretch);
    return c.json({ data: { stretch: addStretch(healthOf(c), stretch) } }, 201);
  });

  api.delete('/feelings/stretches/:stretch', (c) => {
    removeStretch(healthOf(c), c.req.param('stretch'));
    return c.body(null, 204);
  });

  api.post('/feelings/drawings', async (c) => {
    const drawing = await readBody(c, body.drawing);
    return c.json({ data: { uuid: addDrawing(healthOf(c), drawing) } }, 201);
  });

  api.get('/feelings/reminders', (c) => c.json({ data: remindersOf(healthOf(c)) }));

  api.put('/feelings/reminders', async (c) => {
    const change = await readBody(c, body.reminderChange);
    const health = healthOf(c);
    changeReminders(health, change);
    // Answers with all rows worked out again, since a change can also end a pause.
    return c.json({ data: remindersOf(health) });
  });
};

export const setupRoutes: HealthRoutes = (api, healthOf) => {
  api.get('/feelings/setup', (c) => c.json({ data: setupOf(healthOf(c)) }));

  /** All three kinds are added, replaced and archived in the same way. */
  function itemRoutes<Fields extends { archived: boolean }>(
    path: string,
    schema: z.ZodMiniType<Fields>,
    stored: (health: Health) => Records<NoInfer<Fields> & { uuid: string }>,
    save = (health: Health, item: Fields & { uuid: string }) =>
      stored(health).save(item.uuid, item),
  ) {
    // Refuses an unknown uuid, so PUT can't create an item.
    const itemOf = (c: Request) =>
      found(stored(healthOf(c)).get(c.req.param('item') ?? ''), 'Item');
    api.post(path, async (c) => {
      const fields = await readBody(c, schema);
      return c.json({ data: save(healthOf(c), { ...fields, uuid: randomUUID() }) }, 201);
    });
    api.put(`${path}/:item`, async (c) => {
      const fields = await readBody(c, schema);
      // The stored item comes first: it supplies the uuid, and the fields of the body win. A body
      // with `archived: false` brings an archived item back.
      return c.json({ data: save(healthOf(c), { ...itemOf(c), ...fields }) });
    });
    api.delete(`${path}/:item`, (c) => {
      // The record stays in the store, so moments and readings that contain its uuid still have a
      // definition to refer to.
      save(healthOf(c), { ...itemOf(c), archived: true });
      return c.body(null, 204);
    });
  }

  // Levels need `saveLevel` instead of the default, or a new reminder time wouldn't reach the
  // reminder records.
  itemRoutes('/feelings/levels', body.level, storedLevels, saveLevel);
  itemRoutes('/feelings/tags', body.tag, storedTags);
  itemRoutes('/feelings', body.feeling, storedFeelings);
};
