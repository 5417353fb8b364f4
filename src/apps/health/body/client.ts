import { useQuery } from '@tanstack/react-query';
import { unlessGone } from '#/api/ApiError.ts';
import type { PagedResult } from '#/api/apiRequest.ts';
import { act, remove } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import {
  fitnessGet,
  fitnessKeys,
  fitnessList,
  fitnessQuery,
  fitnessRoot,
  useFitnessQuery,
  useFitnessSave,
  useSaveIn,
} from '../shared/fitness.ts';
import {
  type BodyMeasurement,
  followGoal,
  type GoalFields,
  goalFields,
  type MeasurementFields,
  type WeightGoal,
} from './records.ts';

type Page = PagedResult<BodyMeasurement>;
const page_size = 100;

const measurementUrl = (id: string) => fitnessRoot + serverPath`/measurements/${id}`;

export function useMeasurements(page: number) {
  const { data, ...read } = useFitnessQuery<Page>('/measurements', { page, page_size }, true);
  const { isRemoved } = useOnTheirWay();
  const page_items = useDrawnMeasurements(data?.page_items ?? [], page === 0).filter(
    ({ uuid }) => !isRemoved(measurementUrl(uuid)),
  );
  const total = Math.max(data?.total ?? 0, page_items.length);
  return { ...read, data: data && { ...data, page_items, total } };
}

export function useLatestMeasurement() {
  const { data, ...read } = useFitnessQuery<Page>('/measurements', { page_size: 1 });
  const stored = data?.page_items ?? [];
  // If the newest is being deleted, the one before it is not known yet.
  const [latest = stored[0]] = useDrawnMeasurements(stored);
  return { ...read, data: data && { ...data, page_items: latest ? [latest] : [] } };
}

const useDrawnMeasurements = (measurements: BodyMeasurement[], withNew = true) =>
  useOnTheirWay().list(measurements, {
    at: `${fitnessRoot}/measurements`,
    made: ({ id, values }) => (withNew ? { ...values, uuid: id } : undefined),
    inOrder: (one, other) => Date.parse(other.measured_at) - Date.parse(one.measured_at),
  });

/** Every measurement since an instant, newest first. */
export function useWeightSeries(from: string) {
  const { data, ...read } = useQuery(
    userQuery(
      (user) => fitnessKeys.read(user, 'weight-series', from),
      async ({ signal }) => {
        const all: BodyMeasurement[] = [];
        for await (const some of measurementPages(from, signal)) all.push(...some);
        return all;
      },
    ),
  );
  const drawn = useDrawnMeasurements(data ?? []);
  return { ...read, data: data && drawn };
}

async function* measurementPages(from?: string, signal?: AbortSignal) {
  for (let page = 0, count = 0; ; page += 1) {
    const params = { from, page, page_size };
    const { page_items, total } = await fitnessGet<Page>('/measurements', params, signal);
    yield page_items;
    count += page_items.length;
    if (count >= total || page_items.length === 0) return;
  }
}

/** Null when there is none. */
export function useWeightGoal() {
  const params = { tz: deviceTimeZone() };
  const { data, ...read } = useQuery({
    ...fitnessQuery<WeightGoal | null>('/goal', params),
    queryFn: ({ signal }) =>
      fitnessGet<WeightGoal>('/goal', params, signal).catch((error) => unlessGone(error) ?? null),
  });
  const { sent } = useOnTheirWay();
  const pressed = sent<Edit<GoalFields | null>>(`${fitnessRoot}/goal`).at(-1);
  const goal = pressed ? pressed.to : data;
  // It follows the weight that is on view beside it, also before the server has that.
  const latest_weight_kg = useLatestMeasurement().data?.page_items[0]?.weight_kg;
  const isAsRead = !pressed && [undefined, data?.latest_weight_kg].includes(latest_weight_kg);
  const drawn = isAsRead ? data : goal && followGoal(goal, { ...data, latest_weight_kg });
  return { ...read, data: drawn };
}

const measurements = fitnessList<MeasurementFields>('/measurements', {
  params: (made) => ({ from: made?.measured_at, page: 0, page_size }),
  async read(id) {
    for await (const measurements of measurementPages()) {
      const found = measurements.find(({ uuid }) => uuid === id);
      if (found) return found;
    }
    return undefined;
  },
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
  useFitnessSave((id: string) => remove(measurementUrl(id)));

/** The server knows one goal, which is set and taken back as a whole. */
const changeGoal = (now: WeightGoal | null, goal: GoalFields | null) => {
  const tz = deviceTimeZone();
  const to = goal && { ...goal, tz };
  const call = act({
    url: `${fitnessRoot}/goal${to ? '' : '/abandon'}`,
    method: to ? 'PUT' : 'POST',
    data: to ?? {},
    read: fitnessRoot + serverPath`/goal?tz=${tz ?? 'UTC'}`,
    from: now && goalFields(now),
    to,
  });
  return setting(call);
};

export const useSaveGoal = (now: WeightGoal | null, options: SaveOptions<GoalFields>) =>
  useFitnessSave((goal: GoalFields) => changeGoal(now, goal), options);

export const useAbandonGoal = (now: WeightGoal | null) =>
  useFitnessSave(() => changeGoal(now, null));
