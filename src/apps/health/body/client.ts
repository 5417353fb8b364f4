import { useQuery } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import {
  fitnessDelete,
  fitnessGet,
  fitnessKeys,
  fitnessQuery,
  fitnessRequest,
  type PagedResult,
  useFitnessMutation,
  useFitnessQuery,
} from '../shared/fitness.ts';
import type { BodyMeasurement, GoalFields, MeasurementFields, WeightGoal } from './records.ts';

type Page = PagedResult<BodyMeasurement>;
const page_size = 100;

export const useMeasurements = (page: number) =>
  useFitnessQuery<Page>('/measurements', { page, page_size }, true);

export const useLatestMeasurement = () => useFitnessQuery<Page>('/measurements', { page_size: 1 });

/** Every measurement since an instant, newest first. */
export const useWeightSeries = (from: string) =>
  useQuery(
    userQuery(
      (user) => fitnessKeys.read(user, 'weight-series', from),
      async ({ signal }) => {
        const all: BodyMeasurement[] = [];
        for await (const some of measurementPages(from, signal)) all.push(...some);
        return all;
      },
    ),
  );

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
  return useQuery({
    ...fitnessQuery<WeightGoal | null>('/goal', params),
    queryFn: ({ signal }) =>
      fitnessGet<WeightGoal | null>('/goal', params, signal).catch((error: unknown) => {
        if (error instanceof ApiError && error.status === 404) return null;
        throw error;
      }),
  });
}

/** Adds a measurement, or applies the changes to `old` as the server has it by then. */
export function useSaveMeasurement(old: BodyMeasurement | undefined, onSaved: () => void) {
  const all = fitnessQuery<Page>('/measurements', { page: 0, page_size });
  const change =
    old &&
    onNewest<MeasurementFields, unknown>({
      read: () => readMeasurement(old),
      put: (fields) => fitnessRequest(serverPath`/measurements/${old.uuid}`, 'PATCH', fields),
      texts: ['notes'],
    });
  const add = ({ to }: Edit<Partial<MeasurementFields>>) =>
    fitnessRequest('/measurements', 'POST', to);
  return useFitnessMutation<Edit<Partial<MeasurementFields>>>(change || add, {
    madeIn: old
      ? undefined
      : madeIn(all, ({ page_items }: Page, { to }) =>
          page_items.filter(
            (one) =>
              one.weight_kg === to.weight_kg &&
              Date.parse(one.measured_at) === Date.parse(to.measured_at ?? ''),
          ),
        ),
    onSaved,
  });
}

async function readMeasurement({ uuid }: BodyMeasurement): Promise<MeasurementFields> {
  for await (const measurements of measurementPages()) {
    const found = measurements.find((one) => one.uuid === uuid);
    if (found) return fieldsOf(found);
  }
  throw new Error('This measurement is no longer there.');
}

const fieldsOf = ({ uuid: _, ...fields }: BodyMeasurement): MeasurementFields => fields;

export const useDeleteMeasurement = () =>
  useFitnessMutation((id: string) => fitnessDelete(serverPath`/measurements/${id}`));

export const useSaveGoal = (onSaved: () => void) =>
  useFitnessMutation(
    (goal: GoalFields) => fitnessRequest('/goal', 'PUT', { ...goal, tz: deviceTimeZone() }),
    { onSaved },
  );

export const useAbandonGoal = () =>
  useFitnessMutation(() => fitnessRequest('/goal/abandon', 'POST'));
