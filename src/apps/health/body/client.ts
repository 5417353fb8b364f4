/*
 * Reads and saves body measurements and the weight goal. The measurement pages, the latest
 * measurement and the goal pass through `useAsLeft`, each with a function that lays the saves
 * still on their way over what was read. The weight series is read without that, through the same
 * page generator that finds one measurement by its id. Setting and abandoning a goal both end in
 * `changeGoal`, which builds one call from the goal before and the goal after.
 */
import { type QueryFunctionContext, useQuery } from '@tanstack/react-query';
import { unlessGone } from '#/api/ApiError.ts';
import type { PagedResult } from '#/api/apiRequest.ts';
import { act, remove } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { type OnTheirWay, useAsLeft, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import {
  fitnessGet,
  fitnessKeys,
  fitnessList,
  fitnessPart,
  fitnessQuery,
  fitnessRoot,
  rowsAsLeft,
  useFitnessSave,
  useSaveIn,
} from '../shared/fitness.ts';
import {
  type BodyMeasurement,
  type GoalFields,
  goalFields,
  type MeasurementFields,
  type WeightGoal,
} from './records.ts';

type Page = PagedResult<BodyMeasurement>;
const page_size = 100;

const withNew = rowsAsLeft<BodyMeasurement>('/measurements');
const withoutNew = rowsAsLeft<BodyMeasurement>('/measurements', () => undefined);

/** New ones are on the first page. */
const pageAsLeft = (read: Page, onTheirWay: OnTheirWay): Page => {
  // Pages count from 0. If later pages added new rows too, the same unsaved measurement would
  // appear on each of them.
  const asLeft = read.page === 0 ? withNew : withoutNew;
  return { ...read, page_items: asLeft(read.page_items, onTheirWay) };
};

const latestAsLeft = (read: Page, onTheirWay: OnTheirWay): Page => {
  const left = withNew(read.page_items, onTheirWay);
  // A weight may be logged for a day before.
  const timeOf = ({ measured_at }: BodyMeasurement) => Date.parse(measured_at);
  // Sorting by instant keeps a backdated entry from posing as the latest: with 10 May read and 8
  // May on its way, 10 May still comes first.
  const [latest] = left.toSorted((one, other) => timeOf(other) - timeOf(one));
  // If the newest is being deleted, the one before it is not known yet.
  return latest ? { ...read, page_items: [latest] } : read;
};

export const useMeasurements = (page: number) =>
  useAsLeft(fitnessPart<Page>('/measurements', { page, page_size }), pageAsLeft);

export const useLatestMeasurement = () =>
  useAsLeft(fitnessQuery<Page>('/measurements', { page_size: 1 }), latestAsLeft);

/** Every measurement since an instant, newest first. */
export const useWeightSeries = (from: string) =>
  useQuery(
    userQuery(
      (user) => fitnessKeys.read(user, 'weight-series', from),
      async ({ signal }) => {
        // The pages are gathered before the query resolves, so one failed page fails the whole
        // series instead of leaving a chart with a gap.
        const all: BodyMeasurement[] = [];
        for await (const some of measurementPages(from, signal)) all.push(...some);
        return all;
      },
    ),
  );

/**
 * Yields one page at a time and requests the next only when the consumer asks for it, so leaving
 * the loop early saves the remaining requests. With 250 measurements it reads pages 0, 1 and 2,
 * and `count` goes 100, 200, 250.
 */
async function* measurementPages(from?: string, signal?: AbortSignal) {
  for (let page = 0, count = 0; ; page += 1) {
    const params = { from, page, page_size };
    const { page_items, total } = await fitnessGet<Page>('/measurements', params, signal);
    yield page_items;
    count += page_items.length;
    // If a row is deleted between two requests, the later ones move up and one can be missed, so
    // `count` may never reach `total`. The empty page ends the loop then.
    if (count >= total || page_items.length === 0) return;
  }
}

const goalUrl = `${fitnessRoot}/goal`;

const goalsSent = ({ sent }: OnTheirWay) =>
  sent<Edit<GoalFields | null>>(goalUrl).map(({ to }) => to);

/** Null when there is none. */
const goalQuery = () => {
  const params = { tz: deviceTimeZone() };
  return {
    ...fitnessQuery<WeightGoal | null>('/goal', params),
    // A query function must not resolve to undefined, so an undefined from `unlessGone` is turned
    // into null, which stands for having no goal.
    queryFn: ({ signal }: QueryFunctionContext) =>
      fitnessGet<WeightGoal>('/goal', params, signal).catch((error) => unlessGone(error) ?? null),
  };
};

/** Its figures are the server's, also while it is being changed. */
export const useWeightGoal = () => useAsLeft(goalQuery(), goalAsLeft);

/**
 * Only the goal's own fields are replaced, so `percent` and the other figures stay as read.
 * `findLast` skips nulls: an abandonment on its way does not hide the goal here, but shows in
 * `useGoalSent`. If no goal was read, the result stays null even while a first one is being sent.
 */
const goalAsLeft = (read: WeightGoal | null, onTheirWay: OnTheirWay) =>
  read && { ...read, ...goalsSent(onTheirWay).findLast((to) => to) };

/** What is on its way, wherever it was pressed: null if the goal is being abandoned. */
export const useGoalSent = () => goalsSent(useOnTheirWay(goalUrl)).at(-1);

const measurements = fitnessList<MeasurementFields>('/measurements', {
  params: (made) => ({ from: made?.measured_at, page: 0, page_size }),
  // Searches page by page and stops at the first match. An id that is on no page costs a read of
  // all of them and gives undefined.
  async read(id) {
    for await (const measurements of measurementPages()) {
      const found = measurements.find(({ uuid }) => uuid === id);
      if (found) return found;
    }
    return undefined;
  },
  // The fields are picked by name, so the `uuid` of a full record is not sent along. A new
  // measurement field has to be added here too.
  sent: ({ weight_kg, measured_at, notes, body_fat_pct, waist_cm, chest_cm, hips_cm }) => ({
    weight_kg,
    measured_at,
    notes,
    body_fat_pct,
    waist_cm,
    chest_cm,
    hips_cm,
  }),
  texts: ['notes'],
});

export const useSaveMeasurement = (
  id: string | undefined,
  options: SaveOptions<Edit<MeasurementFields>>,
) => useSaveIn(measurements, id, options);

export const useDeleteMeasurement = () =>
  useFitnessSave((id: string) => remove(fitnessRoot + serverPath`/measurements/${id}`));

/** The server knows one goal, which is set and taken back as a whole. */
const changeGoal = (now: WeightGoal | null, goal: GoalFields | null) => {
  // Whether `goal` is null decides the address, the method and the body: a goal is PUT together
  // with the device's zone, while null is a POST to `/abandon` with an empty object. `from` is cut
  // down to the goal's own fields, so that the server's computed figures are no part of the edit.
  const tz = deviceTimeZone();
  const to = goal && { ...goal, tz };
  const call = act({
    url: to ? goalUrl : `${goalUrl}/abandon`,
    method: to ? 'PUT' : 'POST',
    data: to ?? {},
    read: goalUrl + serverPath`?tz=${tz ?? 'UTC'}`,
    from: now && goalFields(now),
    to,
  });
  return setting(call);
};

export const useSaveGoal = (now: WeightGoal | null, options: SaveOptions<GoalFields>) =>
  useFitnessSave((goal: GoalFields) => changeGoal(now, goal), options);

export const useAbandonGoal = (now: WeightGoal | null) =>
  useFitnessSave(() => changeGoal(now, null), {
    // The answer is ignored, as null is also what `goalQuery` gives when there is no goal. Taking
    // the key from that query makes sure that the entry its readers use is the one written.
    store: (_answer, _sent, cache) => cache.setQueryData(goalQuery().queryKey, null),
  });
