/*
 * Maps the HTTP paths for exercises, routines, workouts, the plan and body measurements to the
 * classes that do the work. A handler reads the user, ids, query and body from the request, calls
 * one of those classes and wraps the result as { data }. The objects are built anew for each
 * request and bound to its user, so no state is kept here between requests. Creating something
 * answers 201.
 */
import { zoneOf } from '../days.ts';
import type { Request, Routes } from '../family.ts';
import { pageOf, readBody, readQuery, userOf } from '../requests.ts';
import * as bodies from './bodies.ts';
import { Body } from './body.ts';
import { historyOf } from './history.ts';
import { Library } from './library.ts';
import { Plan } from './plan.ts';
import { Workouts } from './workouts.ts';

/**
 * Methods that return nothing, such as removals, would otherwise leave data out of the JSON, which
 * drops undefined; with this it is null.
 */
const answer = (c: Request, data: unknown) => c.json({ data: data ?? null });
const made = (c: Request, data: unknown) => c.json({ data }, 201);
/**
 * Paths with several ids pass the name of the inner ones, such as 'entry' or 'set'.
 */
const idOf = (c: Request, name = 'id') => c.req.param(name) ?? '';

export const libraryRoutes: Routes = (api, services) => {
  // The user comes from the request and not from the path, so an id in the path is looked up among
  // that user's own records and the built-in exercises.
  const mine = (c: Request) => new Library(services, userOf(c));

  api.get('/exercises', (c) => {
    // The flag is text, so it is compared with 'true'; as a plain condition, 'false' would count
    // as set.
    const { q, category, include_archived } = readQuery(c, bodies.exerciseQuery);
    return answer(c, mine(c).search(q, category, include_archived === 'true'));
  });
  api.get('/exercises/:id', (c) => answer(c, mine(c).exercise(idOf(c))));
  // The workouts are passed newest first and historyOf keeps their order, so the history is newest
  // first too. It also works for an archived exercise.
  api.get('/exercises/:id/history', (c) =>
    answer(c, historyOf(mine(c).exercise(idOf(c)), new Workouts(services, userOf(c)).list())),
  );
  api.post('/exercises', async (c) =>
    made(c, mine(c).addExercise(await readBody(c, bodies.exercise))),
  );
  // Takes the same body as creating an exercise.
  api.patch('/exercises/:id', async (c) =>
    answer(c, mine(c).changeExercise(idOf(c), await readBody(c, bodies.exercise))),
  );
  // Deleting archives the exercise, so routines and workouts that name it can still look it up.
  api.delete('/exercises/:id', (c) =>
    answer(c, mine(c).changeExercise(idOf(c), { is_archived: true })),
  );

  api.get('/routines', (c) => answer(c, mine(c).routines()));
  api.get('/routines/:id', (c) => answer(c, mine(c).routine(idOf(c))));
  api.post('/routines', async (c) =>
    made(c, mine(c).saveRoutine(await readBody(c, bodies.routine))),
  );
  // The id makes saveRoutine update the stored routine; the POST above leaves it out and so
  // creates one.
  api.put('/routines/:id', async (c) =>
    answer(c, mine(c).saveRoutine(await readBody(c, bodies.routine), idOf(c))),
  );
  api.delete('/routines/:id', (c) => answer(c, mine(c).archiveRoutine(idOf(c))));
};

const workoutsAPage = 20;

export const workoutRoutes: Routes = (api, services) => {
  const mine = (c: Request) => new Workouts(services, userOf(c));

  api.get('/workouts', (c) => {
    const status = c.req.query('status');
    // Filtered before the page is cut, so pages are made of matching workouts. A status that no
    // workout has gives an empty list, not an error.
    const all = mine(c)
      .list()
      .filter((workout) => !status || workout.status === status);
    return answer(c, pageOf(c, all, workoutsAPage));
  });
  api.get('/workouts/:id', (c) => answer(c, mine(c).get(idOf(c))));
  // Starts an empty workout; the route below fills one from a routine. Both are refused while
  // another is in progress.
  api.post('/workouts', (c) => made(c, mine(c).start()));
  api.post('/workouts/from-routine', async (c) =>
    made(c, mine(c).start((await readBody(c, bodies.fromRoutine)).routine_id)),
  );
  api.patch('/workouts/:id', async (c) =>
    answer(c, mine(c).edit(idOf(c), await readBody(c, bodies.details))),
  );
  api.post('/workouts/:id/finish', async (c) =>
    answer(c, mine(c).finish(idOf(c), await readBody(c, bodies.finish))),
  );
  // Answers with the new routine, not with the workout it was made from.
  api.post('/workouts/:id/save-as-routine', async (c) =>
    made(c, mine(c).saveAsRoutine(idOf(c), (await readBody(c, bodies.routineName)).name)),
  );
  api.delete('/workouts/:id', (c) => answer(c, mine(c).remove(idOf(c))));

  // The last part is the id of the entry within the workout, not that of the exercise, as an
  // exercise may occur twice in a workout.
  const entry = '/workouts/:id/exercises/:entry';
  api.post('/workouts/:id/exercises', async (c) =>
    made(c, mine(c).addEntry(idOf(c), (await readBody(c, bodies.newEntry)).exercise_id)),
  );
  api.patch(entry, async (c) =>
    answer(
      c,
      mine(c).moveEntry(idOf(c), idOf(c, 'entry'), (await readBody(c, bodies.place)).position),
    ),
  );
  // Removing an entry or a set answers with the whole changed workout, so the caller also sees the
  // new set positions.
  api.delete(entry, (c) => answer(c, mine(c).removeEntry(idOf(c), idOf(c, 'entry'))));
  api.post(`${entry}/sets`, (c) => made(c, mine(c).addSet(idOf(c), idOf(c, 'entry'))));
  api.patch(`${entry}/sets/:set`, async (c) => {
    const changes = await readBody(c, bodies.setChanges);
    return answer(c, mine(c).changeSet(idOf(c), idOf(c, 'entry'), idOf(c, 'set'), changes));
  });
  api.delete(`${entry}/sets/:set`, (c) =>
    answer(c, mine(c).removeSet(idOf(c), idOf(c, 'entry'), idOf(c, 'set'))),
  );
};

export const planRoutes: Routes = (api, services) => {
  const mine = (c: Request) => new Plan(services, userOf(c));

  // The date comes from the caller, and the zone decides at which moments that day begins and
  // ends.
  api.get('/today', (c) =>
    answer(c, mine(c).today(readQuery(c, bodies.dayQuery).date, zoneOf(c, services))),
  );
  api.get('/plan', (c) => answer(c, { sessions: mine(c).sessions() }));
  // The sessions sent replace the whole plan, so any that are left out are gone, and those that
  // stay get new ids.
  api.put('/plan', async (c) =>
    answer(c, mine(c).replace((await readBody(c, bodies.plan)).sessions)),
  );
  api.get('/plan/week', (c) =>
    answer(c, mine(c).week(readQuery(c, bodies.weekQuery).week_start, zoneOf(c, services))),
  );

  api.get('/reminders', (c) => answer(c, mine(c).reminders()));
  api.post('/reminders', async (c) =>
    made(c, mine(c).addReminder(await readBody(c, bodies.reminder))),
  );
  // Unlike the body for a new reminder, this one may leave fields out.
  api.patch('/reminders/:id', async (c) =>
    answer(c, mine(c).changeReminder(idOf(c), await readBody(c, bodies.reminderChanges))),
  );
  api.delete('/reminders/:id', (c) => answer(c, mine(c).removeReminder(idOf(c))));
};

export const bodyRoutes: Routes = (api, services) => {
  const mine = (c: Request) => new Body(services, userOf(c));

  // No page size is given here, so the default of pageOf applies.
  api.get('/measurements', (c) =>
    answer(c, pageOf(c, mine(c).measurements(readQuery(c, bodies.fromQuery).from))),
  );
  api.post('/measurements', async (c) =>
    made(c, mine(c).measure(await readBody(c, bodies.measurement))),
  );
  // Recording and correcting share one method; the id says which measurement is meant.
  api.patch('/measurements/:id', async (c) =>
    answer(c, mine(c).measure(await readBody(c, bodies.measurement), idOf(c))),
  );
  api.delete('/measurements/:id', (c) => answer(c, mine(c).removeMeasurement(idOf(c))));

  api.get('/goal', (c) => answer(c, mine(c).goal(zoneOf(c, services))));
  api.put('/goal', async (c) => {
    // The zone is split off so that it isn't passed on as part of the goal. It is needed just to
    // read the goal back, and falls back to the zone of the server.
    const { tz = services.zone, ...goal } = await readBody(c, bodies.goal);
    mine(c).setGoal(goal);
    return answer(c, mine(c).goal(tz));
  });
  api.post('/goal/abandon', (c) => answer(c, mine(c).abandonGoal()));
};
