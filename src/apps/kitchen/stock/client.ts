import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiRequest } from '#/api/apiRequest.ts';
import { act, change, create } from '#/api/calls.ts';
import { editTo } from '#/api/merging.ts';
import { adding } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import {
  grocery,
  kitchenQuery,
  useKitchenCreation,
  useKitchenDeletion,
  useKitchenQuery,
  useKitchenSave,
} from '../client.ts';
import type { GroceryUnit, IngredientKey, StoragePlace } from '../records.ts';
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

/** For saves that add a batch: how the list shows it. */
export const batchOf = ({ ingredient_id, quantity, location, expires_at }: Partial<NewBatch>) => ({
  ingredient_uuid: ingredient_id,
  remaining_quantity: quantity,
  location,
  expires_at,
});

export const useAddBatch = (options: SaveOptions<NewBatch>) =>
  useKitchenCreation(batches, options, batchOf);

/** The key of the query that lists all batches. */
export const batchesKey = () => kitchenQuery(batches).queryKey;

interface Eating {
  url: string;
  data: object;
  kind: 'cooked' | 'consumed';
  items: readonly { ingredient_id: IngredientKey }[];
}

/** Takes the ingredients of a meal out of stock, which leaves new events in the history. */
export const takeFood = ({ url, data, kind, items: [first] }: Eating) =>
  create({
    url,
    data,
    listed: { url: `${grocery}/inventory/activity`, params: { activity_type: kind } },
    shown: { ingredient_id: first?.ingredient_id },
  });

type Noted<Body> = Body & { notes: string | null };

const ofBatch = ({ id }: StockBatch, step: string) => ({
  url: `${batchPath(id)}/${step}`,
  about: batchPath(id),
  read: batches,
  id,
});

export const useConsumeFromBatch = (
  batch: StockBatch,
  options: SaveOptions<Noted<{ amount: number }>>,
) =>
  useKitchenSave((data) => {
    const { remaining_quantity } = batch;
    const { amount: left, unit } = remaining_quantity;
    const to = data.amount === left ? null : remaining((left ?? 0) - data.amount, unit);
    return adding(act({ ...ofBatch(batch, 'consume'), data, from: { remaining_quantity }, to }));
  }, options);

/** Without the noise of floating-point subtraction. */
const remaining = (amount: number, unit: GroceryUnit) => ({
  remaining_quantity: { amount: Number(amount.toFixed(6)), unit },
});

export const useAdjustBatch = (
  batch: StockBatch,
  options: SaveOptions<Noted<{ new_amount: number }>>,
) =>
  useKitchenSave((data) => {
    const { remaining_quantity } = batch;
    const { new_amount: amount } = data;
    // A batch ends with its last piece.
    const to = amount === 0 ? null : remaining(amount, remaining_quantity.unit);
    return act({ ...ofBatch(batch, 'adjust'), data, from: { remaining_quantity }, to });
  }, options);

export const useMoveBatch = (batch: StockBatch) =>
  useKitchenSave((to: { location: StoragePlace }) =>
    change({ ...ofBatch(batch, 'move'), method: 'POST', ...editTo(batch, to) }),
  );

export const useUpdateExpiry = (
  batch: StockBatch,
  options: SaveOptions<{ expires_at: string | null }>,
) =>
  useKitchenSave(
    // Given as `data`, which is sent even if the date is unchanged: the server refuses a request without one.
    (to) =>
      change({ ...ofBatch(batch, 'expiry'), method: 'PATCH', data: to, ...editTo(batch, to) }),
    options,
  );

export const useDiscardBatch = (batch: StockBatch) =>
  useKitchenSave(() => {
    const { remaining_quantity } = batch;
    return act({ ...ofBatch(batch, 'discard'), from: { remaining_quantity }, to: null });
  });

export const useCreatePreparedFood = (options: SaveOptions<NewPreparedFood>) =>
  useKitchenCreation(preparedFoods, options);

/** Takes portions of a dish. */
const takePortions = (
  { id, remaining_portions }: PreparedFood,
  step: 'consume' | 'discard',
  data: object,
  portions: number,
) =>
  adding(
    act({
      url: `${preparedFoodPath(id)}/${step}`,
      data,
      read: preparedFoodPath(id),
      from: { remaining_portions },
      to: { remaining_portions: remaining_portions - portions },
    }),
  );

export const useConsumePreparedFood = (
  dish: PreparedFood,
  options: SaveOptions<Noted<{ portions: number }>>,
) => useKitchenSave((data) => takePortions(dish, 'consume', data, data.portions), options);

/** Discards all remaining portions. */
export const useDiscardPreparedFood = (dish: PreparedFood) =>
  useKitchenSave(() => takePortions(dish, 'discard', {}, dish.remaining_portions));

export const useDeletePreparedFood = (id: string) => useKitchenDeletion(preparedFoodPath(id));
