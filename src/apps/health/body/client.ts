import { useQuery } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { serverPath } from '#/api/serverPath.ts';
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
  useFitnessUserId,
} from '../shared/fitness.ts';
import type { BodyMeasurement, GoalFields, MeasurementFields, WeightGoal } from './records.ts';

type Page = PagedResult<BodyMeasurement>;
const page_size = 100;

export const useMeasurements = (page: number) =>
  useFitnessQuery<Page>('/measurements', { page, page_size }, true);

export const useLatestMeasurement = () => useFitnessQuery<Page>('/measurements', { page_size: 1 });

/** Every measurement since an instant, newest first. */
export function useWeightSeries(from: string) {
  const userId = useFitnessUserId();
  return useQuery({
    queryKey: fitnessKeys.read(userId, 'weight-series', from),
    enabled: userId !== '',
    queryFn: async ({ signal }) => {
      const all: BodyMeasurement[] = [];
      for (let page = 0; ; page += 1) {
        const { page_items, total } = await fitnessGet<Page>(
          '/measurements',
          { from, page, page_size },
          signal,
        );
        all.push(...page_items);
        if (all.length >= total || page_items.length === 0) return all;
      }
    },
  });
}

/** Null when there is none. */
export function useWeightGoal() {
  const userId = useFitnessUserId();
  const params = { tz: deviceTimeZone() };
  return useQuery({
    queryKey: fitnessKeys.read(userId, '/goal', params),
    enabled: userId !== '',
    queryFn: ({ signal }) =>
      fitnessGet<WeightGoal | null>('/goal', params, signal).catch((error: unknown) => {
        if (error instanceof ApiError && error.status === 404) return null;
        throw error;
      }),
  });
}

export const useSaveMeasurement = (id: string | undefined, onSaved: () => void) =>
  useFitnessMutation(
    (fields: MeasurementFields) =>
      id
        ? fitnessRequest(serverPath`/measurements/${id}`, 'PATCH', fields)
        : fitnessRequest('/measurements', 'POST', fields),
    {
      madeIn: madeIn(
        fitnessQuery<Page>(useFitnessUserId(), '/measurements', { page: 0, page_size }),
        ({ page_items }: Page, { measured_at, weight_kg }) =>
          page_items.filter(
            (one) =>
              one.weight_kg === weight_kg &&
              Date.parse(one.measured_at) === Date.parse(measured_at),
          ),
      ),
      onSaved,
    },
  );

export const useDeleteMeasurement = () =>
  useFitnessMutation((id: string) => fitnessDelete(serverPath`/measurements/${id}`));

export const useSaveGoal = (onSaved: () => void) =>
  useFitnessMutation(
    (goal: GoalFields) => fitnessRequest('/goal', 'PUT', { ...goal, tz: deviceTimeZone() }),
    { onSaved },
  );

export const useAbandonGoal = () =>
  useFitnessMutation(() => fitnessRequest('/goal/abandon', 'POST'));
