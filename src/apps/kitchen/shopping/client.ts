import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData, requestDeletion } from '#/api/appData.ts';
import { useFailureText } from '#/api/failureView.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { monthStart } from '#/ui/dates/calendar.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import {
  grocery,
  keyOf,
  kitchenQuery,
  patchNewest,
  useChangeIn,
  useKitchenAction,
  useKitchenDeletion,
  useKitchenQuery,
  useKitchenWrite,
  useMadeIn,
} from '../client.ts';
import {
  changedTripItem,
  type MonthlyBudget,
  type NewTripItem,
  type ShoppingTrip,
  type TripDetails,
  type TripItem,
  type TripItemChange,
} from './records.ts';

const trips = `${grocery}/trip/`;
const tripPath = (id: string) => trips + serverPath`${id}`;
const budget = `${trips}budget`;

export const useTrips = (enabled = true) => useKitchenQuery<ShoppingTrip[]>(trips, {}, enabled);

export const useTrip = (id: string) => useKitchenQuery<ShoppingTrip>(tripPath(id));

/** The budget for the current month on this device. */
export const useBudget = () =>
  useKitchenQuery<MonthlyBudget>(budget, { month: monthStart(useToday()) });

export const useSetMonthlyBudget = (onSaved: () => void) =>
  useKitchenAction<Pick<MonthlyBudget, 'month' | 'amount'>>('PUT', budget, onSaved);

export const useCreateTrip = (onCreated?: (trip: ShoppingTrip) => void) =>
  useKitchenWrite(
    (data: TripDetails | Pick<TripDetails, 'name'>) =>
      requestData<ShoppingTrip>({ url: trips, method: 'POST', data }),
    {
      onSaved: (_sent, trip) => onCreated?.(trip),
      madeIn: useMadeIn<ShoppingTrip[], Pick<TripDetails, 'name'>, ShoppingTrip>(
        trips,
        (all, { name }) => all.filter((trip) => trip.name === name),
      ),
    },
  );

export const useUpdateTrip = (id: string, onSaved: () => void) =>
  useKitchenWrite(
    patchNewest<TripDetails>(tripPath(id), () => readData<ShoppingTrip>(tripPath(id))),
    { onSaved },
  );

export const useDeleteTrip = (id: string, onDeleted: () => void) =>
  useKitchenDeletion(tripPath(id), onDeleted);

export const useAddTripItem = (id: string, onSaved: () => void) =>
  useKitchenAction<NewTripItem>(
    'POST',
    `${tripPath(id)}/items`,
    onSaved,
    useMadeIn<ShoppingTrip, NewTripItem, TripItem>(tripPath(id), ({ items }, sent) =>
      items.filter((item) => item.ingredient_uuid === sent.ingredient_id),
    ),
  );

/** The server adds only what isn't covered by the stock. */
export const useAddRecipeItemsToTrip = (onSaved: (tripId: string) => void) =>
  useKitchenWrite(
    ({ tripId, ...data }: { tripId: string; recipe_id: string }) =>
      apiRequest({ url: `${tripPath(tripId)}/add-recipe-items`, method: 'POST', data }),
    {
      onSaved: ({ tripId }) => onSaved(tripId),
      madeIn: useChangeIn<ShoppingTrip[], { tripId: string }>(
        trips,
        (all, { tripId }) => all.find(({ id }) => id === tripId)?.items,
      ),
    },
  );

export type TripStep = 'start' | 'complete' | 'cancel';

export const useTakeTripStep = (id: string, onTaken: () => void) =>
  useKitchenWrite(
    (step: TripStep) => apiRequest({ url: `${tripPath(id)}/${step}`, method: 'POST' }),
    {
      onSaved: onTaken,
      madeIn: useChangeIn<ShoppingTrip, TripStep>(tripPath(id), ({ status }) => status),
    },
  );

/** Changes to a list's items show at once, and are sent one at a time in order. */
export function useTripItemWrites(trip: ShoppingTrip) {
  const url = tripPath(trip.id);
  const itemPath = (id: string) => url + serverPath`/items/${id}`;
  const failedText = `Could not save a change to ${trip.name}.`;
  const { shown, changeAsync, failureView } = useQuickChanges(trip, {
    key: kitchenQuery(url).queryKey,
    // Only lists and the budget: otherwise, each tick in the shop would refetch the whole catalogue.
    changes: keyOf(`${grocery}/trip`),
  });
  // Each row shows its own failure.
  useFailureText({ error: null, failureView }, failedText);

  const write = (request: () => Promise<unknown>, draw: (trip: ShoppingTrip) => ShoppingTrip) =>
    changeAsync({ draw, send: (base) => request().then(() => draw(base)) });

  return {
    shown,
    change: (id: string, data: TripItemChange) =>
      write(
        () => apiRequest({ url: `${itemPath(id)}/status`, method: 'POST', data }),
        (trip) => ({
          ...trip,
          items: trip.items.map((item) => (item.id === id ? changedTripItem(item, data) : item)),
        }),
      ),
    remove: (id: string) =>
      write(
        () => requestDeletion(itemPath(id)),
        (trip) => ({ ...trip, items: trip.items.filter((item) => item.id !== id) }),
      ),
    /** Fetches the list after all changes so far have been sent. */
    readAfterThem: () => changeAsync({ send: () => readData<ShoppingTrip>(url) }),
  };
}
