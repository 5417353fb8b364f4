/*
 * Follows one workout through the API, from a routine and a plan to its history, its week and a
 * new routine. Each step relies on the state the earlier ones left. The server starts without
 * sample data, so nothing else counts.
 */
import { expect, test } from 'vitest';
import type { ApiRequestConfig } from '#/api/apiRequest.ts';
import { requestData, requestDeletion } from '#/api/appData.ts';
import type { Workout } from '#/apps/exercise/records.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { builtInExercises } from './builtIn.ts';

const send = <T = Workout>(method: ApiRequestConfig['method'], path: string, data?: object) =>
  requestData<T>({ url: `/api/v1/fitness${path}`, method, data });

test('a finished workout counts in the history and for one session, in the requested time zone', async () => {
  connectToTestServer({ sample: false });
  await signIn();
  const exercise_id = builtInExercises[0]?.uuid;
  const target = { exercise_id, target_sets: 3, target_reps: 6, target_weight_kg: 50 };
  const { uuid: routine_id } = await send('POST', '/routines', {
    name: 'Legs',
    exercises: [target],
  });
  await send('PUT', '/plan', {
    sessions: [
      { weekday: 0, routine_id },
      { weekday: 0, routine_id },
    ],
  });
  const {
    uuid,
    exercises: [entry],
  } = await send('POST', '/workouts/from-routine', { routine_id });
  // Only one workout can be open at a time; the refusal names the open one.
  await expect(send('POST', '/workouts', {})).rejects.toMatchObject({
    status: 409,
    detail: expect.stringContaining(uuid),
  });

  const set = (index: number) =>
    `/workouts/${uuid}/exercises/${entry?.uuid}/sets/${entry?.sets[index]?.uuid}`;
  // A warm-up must not count, so the heavier 90 kg stays out of `best_set` below.
  await send('PATCH', set(1), { completed: true, is_warmup: true, weight_kg: 90 });
  await send('PATCH', set(2), { completed: true });
  expect((await send('DELETE', set(0))).exercises[0]?.sets).toMatchObject([
    { position: 0 },
    { position: 1 },
  ]);
  const history = () => send('GET', `/exercises/${exercise_id}/history`);
  expect(await history()).toMatchObject({ workouts: [] });

  // 23:30 UTC on Sunday is 00:30 on Monday in Berlin, so the workout falls in the week of 9 March
  // there but not in UTC.
  await send('PATCH', `/workouts/${uuid}`, { started_at: '2020-03-08T23:30:00Z' });
  await send('POST', `/workouts/${uuid}/finish`, {});
  // 60 fits 50 * (1 + 6 / 30), for 6 repetitions at 50 kg.
  expect(await history()).toMatchObject({ best_set: { weight_kg: 50 }, estimated_1rm: 60 });
  const week = (zone: string) => send('GET', `/plan/week?week_start=2020-03-09&tz=${zone}`);
  // One workout completes one of the two equal sessions, not both.
  expect(await week('Europe/Berlin')).toMatchObject({ completed: 1, planned: 2 });
  expect(await week('UTC')).toMatchObject({ completed: 0 });
  await expect(week('Atlantis')).rejects.toMatchObject({ status: 422 });

  // Of three sets, one was deleted and one was a warm-up, so one remains.
  expect(await send('POST', `/workouts/${uuid}/save-as-routine`, { name: 'Again' })).toMatchObject({
    exercises: [{ ...target, target_sets: 1 }],
  });
  const again = { name: 'Again', exercises: [target] };
  await requestDeletion(`/api/v1/fitness/routines/${routine_id}`);
  // A deleted routine is not created again by a later save.
  await expect(send('PUT', `/routines/${routine_id}`, again)).rejects.toMatchObject({
    status: 404,
  });
  await expect(send('DELETE', `/exercises/${exercise_id}`)).rejects.toMatchObject({ status: 403 });
  await expect(send('GET', '/goal')).rejects.toMatchObject({ status: 404 });
});
