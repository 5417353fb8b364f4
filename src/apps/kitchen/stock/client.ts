import { hashKey, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiRequest } from '#/api/apiRequest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import {
  grocery,
  kitchenQuery,
  useChangeIn,
  useKitchenAction,
  useKitchenDeletion,
  useKitchenQuery,
  useMadeIn,
} from '../client.ts';
import type { IngredientKey, StoragePlace } from '../records.ts';
import type { HistoryPages } from './historyPages.ts';
import { readHistory } from './readHistory.ts';
import {
  foodToUseSoon,
  type InventorySummaryItem,
  type NewBatch,
  type NewPreparedFood,
  type PreparedFood,
  type PreparedFoodWithHistory,
  type StockBatch,
  type StockEventKind,
} from './records.ts';

const batches = `${grocery}/inventory/batch`;
const batchPath = (id: string) => batches + serverPath`/${id}`;
const preparedFoods = `${grocery}/prepared-food/`;
const preparedFoodPath = (id: string) => preparedFoods + serverPath`${id}`;

export const useStockBatches = () => useKitchenQuery<StockBatch[]>(batches);

/** The latest version of a batch, for a dialog that keeps the one it was opened with. */
export const useNewestBatch = (opened: StockBatch): StockBatch =>
  useStockBatches().data?.find(({ id }) => id === opened.id) ?? opened;

export const useInventorySummary = () =>
  useKitchenQuery<InventorySummaryItem[]>(`${grocery}/inventory/summary`);

/** All events, or those of one kind. The path has no paging. */
export function useStockHistory(kind?: StockEventKind) {
  const url = `${grocery}/inventory/activity`;
  const params = { activity_type: kind };
  return useQuery({
    ...kitchenQuery<HistoryPages>(url, params),
    queryFn: ({ signal }) =>
      apiRequest({ url, method: 'GET', params, signal, responseType: 'blob' }).then(readHistory),
  });
}

export const usePreparedFoods = () => useKitchenQuery<PreparedFood[]>(preparedFoods);

export const usePreparedFood = (id: string) =>
  useKitchenQuery<PreparedFoodWithHistory>(preparedFoodPath(id));

/** The batches and cooked food due within `days`. `data` is undefined until both have loaded. */
export function useUseSoonItems(days: number) {
  const today = useToday();
  const read = kitchenQuery<StockBatch[]>(`${grocery}/inventory/expiring-soon`, {
    within_days: days,
  });
  // The key includes the day, since the server counts from today.
  const due = useQuery({ ...read, queryKey: [...read.queryKey, today] });
  const foods = usePreparedFoods();
  const data = useMemo(
    () => due.data && foods.data && foodToUseSoon(due.data, foods.data, days, today),
    [due.data, foods.data, days, today],
  );
  const isError = due.isError || foods.isError;
  const refetch = () => Promise.all([due.refetch(), foods.refetch()]);
  return { data, isLoading: !data && !isError, isError, refetch };
}

export const useAddBatch = (onSaved: () => void) =>
  useKitchenAction<NewBatch>('POST', batches, onSaved, useBatchMade());

/** For writes that add a batch. */
export const useBatchMade = <Sent extends Pick<NewBatch, 'quantity' | 'location'>>() =>
  useMadeIn<StockBatch[], Sent, StockBatch>(batches, (all, { quantity, location }) =>
    all.filter(
      ({ remaining_quantity: left, ...batch }) =>
        batch.location === location && hashKey([left]) === hashKey([quantity]),
    ),
  );

/** For writes that take food out of stock. The remaining amounts tell whether they succeeded. */
export const useFoodTaken = <Sent>(ingredients: readonly { ingredient_id: IngredientKey }[]) =>
  useChangeIn<StockBatch[], Sent>(batches, (all) =>
    all
      .filter((batch) => ingredients.some((one) => one.ingredient_id === batch.ingredient_id))
      .map(({ id, remaining_quantity }) => [id, remaining_quantity]),
  );

type Noted<Body> = Body & { notes: string | null };

export const useConsumeFromBatch = (id: string, onSaved: () => void) =>
  useBatchAction<Noted<{ amount: number }>>(id, 'consume', onSaved);

export const useAdjustBatch = (id: string, onSaved: () => void) =>
  useBatchAction<Noted<{ new_amount: number }>>(id, 'adjust', onSaved);

export const useMoveBatch = (id: string, onSaved: () => void) =>
  useBatchAction<{ location: StoragePlace }>(id, 'move', onSaved);

export const useUpdateExpiry = (id: string, onSaved: () => void) =>
  useKitchenAction<{ expires_at: string | null }>('PATCH', `${batchPath(id)}/expiry`, onSaved);

export const useDiscardBatch = (id: string, onSaved: () => void) =>
  useBatchAction(id, 'discard', onSaved);

const useBatchAction = <Sent = void>(id: string, action: string, onSaved: () => void) =>
  useKitchenAction<Sent>(
    'POST',
    `${batchPath(id)}/${action}`,
    onSaved,
    useChangeIn<StockBatch[], Sent>(batches, (all) => all.find((batch) => batch.id === id)),
  );

export const useCreatePreparedFood = (onSaved: () => void) =>
  useKitchenAction<NewPreparedFood>(
    'POST',
    preparedFoods,
    onSaved,
    useMadeIn<PreparedFood[], NewPreparedFood, PreparedFood>(preparedFoods, (all, { name }) =>
      all.filter((dish) => dish.name === name),
    ),
  );

export const useConsumePreparedFood = (id: string, onSaved: () => void) =>
  useDishAction<Noted<{ portions: number }>>(id, 'consume', onSaved);

/** Called with `{}`: discards all remaining portions. */
export const useDiscardPreparedFood = (id: string, onSaved: () => void) =>
  useDishAction<Record<string, never>>(id, 'discard', onSaved);

const useDishAction = <Sent>(id: string, action: string, onSaved: () => void) =>
  useKitchenAction<Sent>(
    'POST',
    `${preparedFoodPath(id)}/${action}`,
    onSaved,
    useChangeIn<PreparedFood[], Sent>(preparedFoods, (all) => all.find((dish) => dish.id === id)),
  );

export const useDeletePreparedFood = (id: string, onDeleted: () => void) =>
  useKitchenDeletion(preparedFoodPath(id), onDeleted);
