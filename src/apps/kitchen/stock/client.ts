import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiRequest } from '#/api/apiRequest.ts';
import { act, change, create, request } from '#/api/calls.ts';
import { editTo } from '#/api/merging.ts';
import { type Call, drawnAs, listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { isNothing } from '../amounts.ts';
import { useIngredients } from '../catalog/client.ts';
import {
  grocery,
  kitchenList,
  kitchenQuery,
  useKitchenCreation,
  useKitchenDeletion,
  useKitchenList,
  useKitchenRecord,
  useKitchenSave,
} from '../client.ts';
import { type StoragePlace, unsavedLine } from '../records.ts';
import type { HistoryPages } from './historyPages.ts';
import { readHistory } from './readHistory.ts';
import {
  foodToUseSoon,
  type InventorySummaryItem,
  listedBatch,
  listedPreparedFood,
  type NewBatch,
  type NewPreparedFood,
  type PreparedFood,
  type PreparedFoodWithHistory,
  type StockBatch,
  type StockEventKind,
} from './records.ts';

export const batches = `${grocery}/inventory/batch`;
const history = `${grocery}/inventory/activity`;
const batchPath = (id: string) => batches + serverPath`/${id}`;
const preparedFoods = `${grocery}/prepared-food/`;
const preparedFoodPath = (id: string) => preparedFoods + serverPath`${id}`;

export const useStockBatches = () => useQuery(kitchenList<StockBatch>(batches));

/** With what is on its way, for the pages that list it. */
export const useStockAsLeft = () => useKitchenList(batches, listedBatch);

/** A batch by now, for a dialog that keeps the one it was opened with. */
export function useNewestBatch(opened: StockBatch): StockBatch {
  const { data, isSuccess, isFetchedAfterMount } = useStockAsLeft();
  // Until then, the list may be older than the one that it was opened from.
  if (!isFetchedAfterMount) return opened;
  const remaining_quantity = { ...opened.remaining_quantity, amount: 0 };
  const newest = data?.find(({ id }) => id === opened.id);
  return newest ?? (isSuccess ? { ...opened, remaining_quantity } : opened);
}

export const useInventorySummary = () =>
  useQuery(kitchenList<InventorySummaryItem>(`${grocery}/inventory/summary`));

/** All events, or those of one kind. The path has no paging. */
export function useStockHistory(kind?: StockEventKind) {
  const params = { activity_type: kind };
  return useQuery({
    ...kitchenQuery<HistoryPages>(history, params),
    queryFn: ({ signal }) =>
      apiRequest({ url: history, method: 'GET', params, signal, responseType: 'blob' }).then(
        readHistory,
      ),
  });
}

export const usePreparedFoods = () => useKitchenList(preparedFoods, listedPreparedFood);

export const usePreparedFood = (id: string) =>
  useKitchenRecord<PreparedFoodWithHistory>(preparedFoodPath(id));

/** The batches and cooked food due within `days`. `data` is undefined until both have loaded. */
export function useUseSoonItems(days: number) {
  const today = useToday();
  const read = kitchenList<StockBatch>(`${grocery}/inventory/expiring-soon`, {
    within_days: days,
  });
  // The key includes the day, since the server counts from today.
  const due = useAsLeft({ ...read, queryKey: [...read.queryKey, today] });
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

export function useAddBatch(options: SaveOptions<NewBatch>) {
  const ingredients = useIngredients().data;
  return useStockSave((data) => {
    const call = create({ url: batches, data, shown: batchOf(data) });
    const named = unsavedLine(data.ingredient_id, ingredients);
    return drawnAs(listedIn(kitchenQuery(batches), call), batches, named);
  }, options);
}

/** Changes of the stock are sent in order: how much can be taken depends on what was added and taken before. */
export const useStockSave = <Sent = void, Answered = unknown>(
  callOf: (sent: Sent) => Call<Answered>,
  options?: SaveOptions<Sent, Answered>,
) => useKitchenSave(callOf, { scope: `${grocery}/inventory`, ...options });

type Noted<Body> = Body & { notes: string | null };

const ofBatch = ({ id }: StockBatch, step: string) => ({
  url: `${batchPath(id)}/${step}`,
  about: batchPath(id),
  read: batches,
  id,
});

export const useConsumeFromBatch = (
  { id, remaining_quantity }: StockBatch,
  options: SaveOptions<Noted<{ amount: number }>>,
) =>
  useStockSave((data) => {
    const using = request({ url: `${batchPath(id)}/consume`, method: 'POST', data });
    if (remaining_quantity.amount === null) return using;
    // 0.3 - 0.1 is 0.2, as the server has it: what is saved next compares them.
    const amount = Number((remaining_quantity.amount - data.amount).toFixed(9));
    const left = { remaining_quantity: { ...remaining_quantity, amount } };
    return drawnAs(using, batchPath(id), isNothing(amount) ? null : left);
  }, options);

export const useAdjustBatch = (
  batch: StockBatch,
  options: SaveOptions<Noted<{ new_amount: number }>>,
) =>
  useStockSave((data) => {
    const { remaining_quantity } = batch;
    const { new_amount: amount } = data;
    // A batch ends with its last piece.
    const to = amount === 0 ? null : { remaining_quantity: { ...remaining_quantity, amount } };
    return act({ ...ofBatch(batch, 'adjust'), data, from: { remaining_quantity }, to });
  }, options);

export const useMoveBatch = (batch: StockBatch) =>
  useStockSave((to: { location: StoragePlace }) =>
    change({ ...ofBatch(batch, 'move'), method: 'POST', ...editTo(batch, to) }),
  );

export const useUpdateExpiry = (
  batch: StockBatch,
  options: SaveOptions<{ expires_at: string | null }>,
) =>
  useStockSave(
    // Given as `data`, which is sent even if the date is unchanged: the server refuses a request without one.
    (to) =>
      change({ ...ofBatch(batch, 'expiry'), method: 'PATCH', data: to, ...editTo(batch, to) }),
    options,
  );

export const useDiscardBatch = (batch: StockBatch) =>
  useStockSave(() => act({ ...ofBatch(batch, 'discard'), from: { id: batch.id }, to: null }));

export const useCreatePreparedFood = (options: SaveOptions<NewPreparedFood>) =>
  useKitchenCreation(preparedFoods, options);

export const useConsumePreparedFood = (
  { id, remaining_portions }: PreparedFood,
  options: SaveOptions<Noted<{ portions: number }>>,
) =>
  useKitchenSave((data) => {
    const about = preparedFoodPath(id);
    const listed = { url: about, part: 'activities' };
    const shown = { activity_type: 'consumed', ...data };
    const eating = create({ url: `${about}/consume`, data, listed, shown });
    const left = { remaining_portions: remaining_portions - data.portions };
    return drawnAs({ ...eating, about }, about, left);
  }, options);

/** Discards all remaining portions. */
export const useDiscardPreparedFood = ({ id, status }: PreparedFood) =>
  useKitchenSave(() => {
    const read = preparedFoodPath(id);
    const to = { status: 'discarded' };
    return act({ url: `${read}/discard`, data: {}, read, from: { status }, to });
  });

export const useDeletePreparedFood = (id: string) => useKitchenDeletion(preparedFoodPath(id));
