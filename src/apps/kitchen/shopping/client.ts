import { useQueryClient } from '@tanstack/react-query';
import { act, change, create, fieldsAt, recordSender, remove, request } from '#/api/calls.ts';
import { type Edit, editTo, pick } from '#/api/merging.ts';
import { listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useChanges } from '#/api/useChanges.ts';
import { type OnTheirWay, useAsLeft, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import type { SavedForm, SaveOptions } from '#/api/useSave.ts';
import { monthStart } from '#/ui/dates/calendar.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useIngredients } from '../catalog/client.ts';
import {
  grocery,
  keyOf,
  kitchenQuery,
  useKitchenDeletion,
  useKitchenEdit,
  useKitchenList,
  useKitchenRecord,
  useKitchenSave,
} from '../client.ts';
import {
  changedTripItem,
  listedTrip,
  listedTripItem,
  type MonthlyBudget,
  type NewTripItem,
  type ShoppingTrip,
  type TripDetails,
  type TripItem,
  type TripItemChange,
} from './records.ts';

export const trips = `${grocery}/trip/`;
const tripPath = (id: string) => trips + serverPath`${id}`;
const budget = `${trips}budget`;

export const useTrips = (enabled = true) => useKitchenList<ShoppingTrip>(trips, enabled);

/** With the lists, and what was done on them, that are on their way. */
export const useTripsWithNew = () =>
  useAsLeft(kitchenQuery<ShoppingTrip[]>(trips), tripsAsLeft, trips);

const tripsAsLeft = (read: ShoppingTrip[], onTheirWay: OnTheirWay) =>
  onTheirWay
    .list<ShoppingTrip, Partial<TripDetails>>(read, {
      at: trips,
      pathOf: ({ id }) => tripPath(id),
      made: ({ id, values }) => listedTrip(values, id),
    })
    .map((trip) => ({ ...trip, items: itemsAsLeft(trip, onTheirWay) }));

function itemsAsLeft({ id, items }: ShoppingTrip, { changed, added }: OnTheirWay): TripItem[] {
  const url = `${tripPath(id)}/items`;
  return [
    ...items.flatMap((item) => {
      const left = changed(item, url + serverPath`/${item.id}`);
      if (!left) return [];
      return left === item ? item : changedTripItem(left, { status: left.status });
    }),
    // Lists are only counted and summed up there, without the names of their ingredients.
    ...added<NewTripItem>(url, items).map((item) => listedTripItem(item.values, item.id, [])),
  ];
}

/** Puts a list where it will stand once a change to it is saved: lists are sorted by their last change. */
export function useMoveTripUp(id: string) {
  const cache = useQueryClient();
  const updated = (all: ShoppingTrip[]) => {
    const last = all.find((trip) => trip.id === id)?.updated_at ?? '';
    if (all.every((trip) => trip.id === id || trip.updated_at < last)) return all;
    const updated_at = new Date().toISOString();
    return all.map((trip) => (trip.id === id ? { ...trip, updated_at } : trip));
  };
  return () =>
    cache.setQueryData<ShoppingTrip[]>(kitchenQuery(trips).queryKey, (all) => all && updated(all));
}

export const useTrip = (id: string) =>
  useKitchenRecord<ShoppingTrip>(tripPath(id), { list: trips });

/** The items that are on their way to a list. */
export function useNewTripItems({ id, items }: ShoppingTrip): TripItem[] {
  const ingredients = useIngredients().data;
  const url = `${tripPath(id)}/items`;
  return useOnTheirWay(url)
    .added<NewTripItem>(url, items)
    .map((item) => listedTripItem(item.values, item.id, ingredients));
}

/** The budget for the current month on this device. */
export function useBudget() {
  const month = monthStart(useToday());
  return useKitchenRecord<MonthlyBudget>(budget, { params: { month }, about: budgetOf(month) });
}

const budgetOf = (month: string) => `${budget}?month=${month}`;

export const useSetMonthlyBudget = (
  { month, amount }: MonthlyBudget,
  options: SaveOptions<Pick<MonthlyBudget, 'amount'>>,
) =>
  useKitchenSave((to) => {
    const read = budgetOf(month);
    const data = { month, ...to };
    return change({ url: budget, method: 'PUT', data, read, from: { amount }, to });
  }, options);

/** Creates a new list if there is no id. */
export const useSaveTrip = (
  id: string | undefined,
  options: SaveOptions<Edit<Partial<TripDetails>>, ShoppingTrip>,
) => useKitchenEdit(trips, id, options);

export const useDeleteTrip = (id: string) => useKitchenDeletion(tripPath(id));

export const useAddTripItem = (id: string, options: SaveOptions<NewTripItem>) =>
  useKitchenSave(
    (data) =>
      listedIn(
        kitchenQuery(tripPath(id)),
        create({
          url: `${tripPath(id)}/items`,
          data,
          listed: { url: tripPath(id) },
          shown: { ingredient_uuid: data.ingredient_id, quantity: data.quantity },
        }),
      ),
    {
      scope: tripPath(id),
      ifFailed: 'Could not add an item to your shopping list.',
      ...options,
    },
  );

/** The server adds only what isn't covered by the stock. */
export const useAddRecipeItemsToTrip = (onSaved?: () => void, form?: SavedForm) =>
  useKitchenSave(
    ({ tripId, ...data }: { tripId: string; recipe_id: string }) => {
      const about = tripPath(tripId);
      const url = `${about}/add-recipe-items`;
      return { ...request<ShoppingTrip>({ url, method: 'POST', data }), about };
    },
    { onSaved, form },
  );

const statusAfter = { start: 'in_progress', complete: 'completed', cancel: 'cancelled' } as const;
type TripStep = keyof typeof statusAfter;

/**
 * A step shows at once, also without a network: in the shop, the items can be ticked off. It waits for the changes
 * to them, which have its scope.
 */
export const useTakeTripStep = (trip: ShoppingTrip) => {
  const of = kitchenQuery(tripPath(trip.id)).queryKey;
  const taking = useChanges<ShoppingTrip, TripStep>(
    trip,
    (step) =>
      act({
        url: `${tripPath(trip.id)}/${step}`,
        read: tripPath(trip.id),
        from: { status: shown.status },
        to: { status: statusAfter[step] },
      }),
    {
      of,
      mutationKey: [...of, 'step'],
      changes: keyOf(grocery),
      draw: (shown, step) => ({ ...shown, status: statusAfter[step] }),
      ifFailed: (step) => `Could not ${step} the list ${trip.name}.`,
    },
  );
  const shown: ShoppingTrip = taking.shown;
  return taking;
};

/** What is set for an item of a list; null removes it. */
export interface ItemChange {
  item: TripItem;
  to: Partial<TripItemChange> | null;
}

type ItemEdit = Edit<Partial<TripItem>> & { url: string; trip: string; id: string };

/** The server takes a price only together with the item's status, which may have changed elsewhere. */
const changeItem = recordSender('grocery/change-trip-item', ({ url, trip, id, to }: ItemEdit) => ({
  read: () => fieldsAt({ read: trip, id }, (item: Partial<TripItem>) => item),
  put: (item) => ({
    url: `${url}/status`,
    method: 'POST',
    data: pick(item, ['status', ...Object.keys(to)]),
  }),
  setsFields: to.status !== undefined,
}));

function withItemChange({ items, ...trip }: ShoppingTrip, { item: { id }, to }: ItemChange) {
  return {
    ...trip,
    items: items.flatMap((item) => {
      if (item.id !== id) return item;
      return to ? changedTripItem(item, { status: item.status, ...to }) : [];
    }),
  };
}

/** Changes to a list's items show at once, and are sent one at a time in order. */
export function useTripItemChanges(trip: ShoppingTrip) {
  const cache = useQueryClient();
  return useChanges<ShoppingTrip, ItemChange>(
    trip,
    ({ item, to }) => {
      const place = { trip: tripPath(trip.id), id: item.id };
      const url = place.trip + serverPath`/items/${item.id}`;
      return to
        ? changeItem({ url, ...place, ...editTo<Partial<TripItem>>(item, to) })
        : remove(url);
    },
    {
      of: kitchenQuery(tripPath(trip.id)).queryKey,
      scope: tripPath(trip.id),
      // Only lists and the budget: otherwise, each tick in the shop would refetch the whole catalogue.
      changes: keyOf(`${grocery}/trip`),
      draw: withItemChange,
      // Of several changes, only the last one reads the lists again.
      onSaved: (sent) =>
        cache.setQueryData<ShoppingTrip[]>(kitchenQuery(trips).queryKey, (all) =>
          all?.map((one) => (one.id === trip.id ? withItemChange(one, sent) : one)),
        ),
      ifFailed: ({ item }) => `Could not save a change to ${item.ingredient_name} on ${trip.name}.`,
    },
  );
}
