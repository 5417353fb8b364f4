import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiRequest } from '#/api/apiRequest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import {
  grocery,
  kitchenRead,
  useKitchenAction,
  useKitchenDeletion,
  useKitchenRead,
} from '../client.ts';
import type { StoragePlace } from '../records.ts';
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

export const useStockBatches = () => useKitchenRead<StockBatch[]>(batches);

export const useInventorySummary = () =>
  useKitchenRead<InventorySummaryItem[]>(`${grocery}/inventory/summary`);

/** The events of one kind, or all: the path has no pages. */
export function useStockHistory(kind?: StockEventKind) {
  const url = `${grocery}/inventory/activity`;
  const params = { activity_type: kind };
  return useQuery({
    ...kitchenRead<HistoryPages>(useCurrentUser()?.id, url, params),
    queryFn: ({ signal }) =>
      apiRequest({ url, method: 'GET', params, signal, responseType: 'blob' }).then(readHistory),
  });
}

export const usePreparedFoods = () => useKitchenRead<PreparedFood[]>(preparedFoods);

export const usePreparedFood = (id: string) =>
  useKitchenRead<PreparedFoodWithHistory>(preparedFoodPath(id));

/** The batches and the cooked food due within `days`; there is no `data` until both have answered. */
export function useUseSoonItems(days: number) {
  const today = useToday();
  const read = kitchenRead<StockBatch[]>(
    useCurrentUser()?.id,
    `${grocery}/inventory/expiring-soon`,
    { within_days: days },
  );
  // The server counts from the present day, so tomorrow the answer is another.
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
  useKitchenAction<NewBatch>('POST', batches, onSaved);

type Noted<Body> = Body & { notes: string | null };

export const useConsumeFromBatch = (id: string, onSaved: () => void) =>
  useKitchenAction<Noted<{ amount: number }>>('POST', `${batchPath(id)}/consume`, onSaved);

export const useAdjustBatch = (id: string, onSaved: () => void) =>
  useKitchenAction<Noted<{ new_amount: number }>>('POST', `${batchPath(id)}/adjust`, onSaved);

export const useMoveBatch = (id: string, onSaved: () => void) =>
  useKitchenAction<{ location: StoragePlace }>('POST', `${batchPath(id)}/move`, onSaved);

export const useUpdateExpiry = (id: string, onSaved: () => void) =>
  useKitchenAction<{ expires_at: string | null }>('PATCH', `${batchPath(id)}/expiry`, onSaved);

export const useDiscardBatch = (id: string, onSaved: () => void) =>
  useKitchenAction('POST', `${batchPath(id)}/discard`, onSaved);

export const useCreatePreparedFood = (onSaved: () => void) =>
  useKitchenAction<NewPreparedFood>('POST', preparedFoods, onSaved);

export const useConsumePreparedFood = (id: string, onSaved: () => void) =>
  useKitchenAction<Noted<{ portions: number }>>('POST', `${preparedFoodPath(id)}/consume`, onSaved);

/** Send `{}`: all the portions that are left. */
export const useDiscardPreparedFood = (id: string, onSaved: () => void) =>
  useKitchenAction<Record<string, never>>('POST', `${preparedFoodPath(id)}/discard`, onSaved);

export const useDeletePreparedFood = (id: string, onDeleted: () => void) =>
  useKitchenDeletion(preparedFoodPath(id), onDeleted);
