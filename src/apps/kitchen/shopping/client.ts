import { useQuery } from '@tanstack/react-query';
import { act, change, create, createRecord, fieldsAt, recordSender, remove } from '#/api/calls.ts';
import { type Edit, editTo, pick } from '#/api/merging.ts';
import { withRecords } from '#/api/recognition.ts';
import { askBeforeRepeating, attempt, drawnAs, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useChanges } from '#/api/useChanges.ts';
import { type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { monthStart } from '#/ui/dates/calendar.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useIngredients } from '../catalog/client.ts';
import {
  grocery,
  keyOf,
  kitchenList,
  kitchenQuery,
  rowsAsLeft,
  useKitchenDeletion,
  useKitchenEdit,
  useKitchenRecord,
  useKitchenSave,
  useListedRecord,
} from '../client.ts';
import { unsavedLine } from '../records.ts';
import {
  type ListedTripItem,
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

export const useTrips = (enabled = true) => useQuery(kitchenList<ShoppingTrip>(trips, {}, enabled));

/** With the lists, and what was done on them, that are on their way. */
export const useTripsAsLeft = () => useAsLeft(kitchenList<ShoppingTrip>(trips), tripsAsLeft, trips);

const listsAsLeft = rowsAsLeft(trips, listedTrip);
/** The last one that was changed comes first: it has its place at once. */
function tripsAsLeft(read: ShoppingTrip[], onTheirWay: OnTheirWay): ShoppingTrip[] {
  const known = new Set(read);
  const newest = Math.max(0, ...read.map(({ updated_at }) => Date.parse(updated_at) || 0));
  return listsAsLeft(onTheirWay.everywhere(read), onTheirWay).map((trip) => {
    const left = tripAsLeft(trip, onTheirWay);
    if (known.has(left)) return left;
    const within = onTheirWay.calls.filter(({ call }) => call.about.startsWith(tripPath(trip.id)));
    // The device's clock may be behind the server's.
    const made = Date.parse(left.updated_at) || 0;
    const times = [newest + 1, made, ...within.map(({ memory }) => memory.pressedAt ?? 0)];
    return { ...left, updated_at: new Date(Math.max(...times)).toISOString() };
  });
}

/** With the items that are on their way to it. Their changes are drawn by `useTripItemChanges`. */
export const useTrip = (id: string) => useListedRecord(trips, id, tripAsLeft);

function tripAsLeft(read: ShoppingTrip, { changed, added }: OnTheirWay): ShoppingTrip {
  const url = tripPath(read.id);
  const trip = changed(read, url) ?? read;
  const items = added<ListedTripItem>(`${url}/items`, read.items);
  if (!items.length) return trip;
  const drawn = items.map(({ id, values }) => listedTripItem(values, id));
  return { ...trip, items: [...trip.items, ...drawn] };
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
) => useKitchenEdit(trips, id, options, { read: id && tripPath(id) });

export const useDeleteTrip = (id: string) => useKitchenDeletion(tripPath(id));

export function useAddTripItem(id: string, options: SaveOptions<NewTripItem>) {
  const ingredients = useIngredients().data;
  return useKitchenSave(
    (data) => {
      const { ingredient_id, quantity } = data;
      const url = `${tripPath(id)}/items`;
      const listed = { url: tripPath(id) };
      const shown = { ingredient_uuid: ingredient_id, quantity };
      const call = listedIn(kitchenQuery(tripPath(id)), create({ url, data, listed, shown }));
      return drawnAs(call, url, unsavedLine(ingredient_id, ingredients));
    },
    {
      scope: tripPath(id),
      ifFailed: 'Could not add an item to your shopping list.',
      ...options,
    },
  );
}

/** What a recipe needs, for a list that exists or for a new one with this name. */
type RecipeItems = { recipe_id: string } & ({ tripId: string } | { name: string });

/** Answers with the id of the list. The server adds only what isn't covered by the stock. */
const addRecipeItems = sender(
  'grocery/add-recipe-items',
  async ({ recipe_id, ...list }: RecipeItems, memory, once) => {
    if (Object(memory.unanswered).recipe_id) {
      // Nothing tells whether the items have arrived: they may have been on the list before.
      askBeforeRepeating(memory);
      memory.unanswered = undefined;
    }
    const make = (data: object) =>
      once(data, () => createRecord<ShoppingTrip>({ url: trips, data }, memory));
    const id = 'tripId' in list ? list.tripId : (await make(list)).id;
    const url = `${tripPath(id)}/add-recipe-items`;
    await attempt(memory, { url, method: 'POST', data: { recipe_id } });
    return id;
  },
  (sent) => ('tripId' in sent ? tripPath(sent.tripId) : trips),
);

export const useAddRecipeItemsToTrip = (options: SaveOptions<RecipeItems, string>) =>
  useKitchenSave(
    (sent) => {
      const call = addRecipeItems(sent);
      return 'name' in sent
        ? drawnAs(listedIn(kitchenQuery(trips), call), trips, { name: sent.name })
        : call;
    },
    { ifFailed: 'Could not add the ingredients to your shopping list.', ...options },
  );

const statusAfter = { start: 'in_progress', complete: 'completed', cancel: 'cancelled' } as const;

/**
 * A list is started at the press, so that its items can be ticked off in a shop without a network. What ends it shows
 * only once the server has done it. Either waits for the changes of the items, which have its scope.
 */
export const useTakeTripStep = ({ id, name, status }: ShoppingTrip) =>
  useKitchenSave(
    (step: keyof typeof statusAfter) => {
      const read = tripPath(id);
      const to = { status: statusAfter[step] };
      const call = act({ url: `${read}/${step}`, read, from: { status }, to });
      return step === 'start' ? call : drawnAs(call, read, {});
    },
    {
      source: `step of ${id}`,
      store: (_answer, step, cache) =>
        cache.setQueriesData({ queryKey: keyOf(`${grocery}/trip`) }, (read) =>
          withRecords(read, new Set([id]), (trip) => ({ ...trip, status: statusAfter[step] })),
        ),
      ifFailed: (step) => `Could not ${step} the list ${name}.`,
    },
  );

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

const withItemChange = (trip: ShoppingTrip, { item: { id }, to }: ItemChange): ShoppingTrip => ({
  ...trip,
  items: trip.items.flatMap((item) => {
    if (item.id !== id) return item;
    return to ? { ...item, ...to } : [];
  }),
});

/** Changes to a list's items show at once, and are sent one at a time in order. */
export const useTripItemChanges = (trip: ShoppingTrip) =>
  useChanges<ShoppingTrip, ItemChange>(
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
      ifFailed: ({ item }) => `Could not save a change to ${item.ingredient_name} on ${trip.name}.`,
    },
  );
