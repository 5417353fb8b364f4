import { apiRequest } from '#/api/apiRequest.ts';
import { requestData } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { monthStart } from '#/ui/dates/calendar.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import {
  grocery,
  useKitchenAction,
  useKitchenDeletion,
  useKitchenRead,
  useKitchenWrite,
} from '../client.ts';
import type { MonthlyBudget, NewTripItem, ShoppingTrip, TripDetails } from './records.ts';

const trips = `${grocery}/trip/`;
const tripPath = (id: string) => trips + serverPath`${id}`;
const budget = `${trips}budget`;

export const useTrips = () => useKitchenRead<ShoppingTrip[]>(trips);

export const useTrip = (id: string) => useKitchenRead<ShoppingTrip>(tripPath(id));

/** Of the device's present month. */
export const useBudget = () =>
  useKitchenRead<MonthlyBudget>(budget, { month: monthStart(toIsoDate()) });

export const useSetMonthlyBudget = (onSaved: () => void) =>
  useKitchenAction<Pick<MonthlyBudget, 'month' | 'amount'>>('PUT', budget, onSaved);

export const useCreateTrip = (onCreated?: (trip: ShoppingTrip) => void) =>
  useKitchenWrite(
    (data: TripDetails | Pick<TripDetails, 'name'>) =>
      requestData<ShoppingTrip>({ url: trips, method: 'POST', data }),
    { onSaved: (_sent, trip) => onCreated?.(trip) },
  );

export const useUpdateTrip = (id: string, onSaved: () => void) =>
  useKitchenAction<TripDetails>('PATCH', tripPath(id), onSaved);

export const useDeleteTrip = (id: string, onDeleted: () => void) =>
  useKitchenDeletion(tripPath(id), onDeleted);

export const useAddTripItem = (id: string, onSaved: () => void) =>
  useKitchenAction<NewTripItem>('POST', `${tripPath(id)}/items`, onSaved);

/** The server adds only what the stock does not cover. */
export const useAddRecipeItemsToTrip = (onSaved: (tripId: string) => void) =>
  useKitchenWrite(
    ({ tripId, ...data }: { tripId: string; recipe_id: string }) =>
      apiRequest({ url: `${tripPath(tripId)}/add-recipe-items`, method: 'POST', data }),
    { onSaved: ({ tripId }) => onSaved(tripId) },
  );
