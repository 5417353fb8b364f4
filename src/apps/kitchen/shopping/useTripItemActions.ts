import { useState } from 'react';
import { useTripItemChanges } from './client.ts';
import type { ShoppingTrip, TripItem, TripItemStatus } from './records.ts';

/** The same object on every render, so that a tick re-renders only its own row. */
export interface TripItemActions {
  setStatus: (item: TripItem, status: TripItemStatus) => void;
  setPlanned: (item: TripItem, price: string) => void;
  /** Also marks it as bought. */
  setPaid: (item: TripItem, price: string) => void;
  remove: (item: TripItem) => void;
}

export interface TripItemRowProps {
  /** Includes pending changes. */
  item: TripItem;
  /** The item as stored on the server. */
  stored: TripItem;
  actions: TripItemActions;
}

/** A list with its pending changes, and the rows of its items. */
export function useTripItemActions(stored: ShoppingTrip) {
  const { mutate, shown: trip, failures, allSaved } = useTripItemChanges(stored);
  const [actions] = useState<TripItemActions>(() => ({
    setStatus: (item, status) => mutate({ item, to: { status } }),
    setPlanned: (item, planned_cost) => mutate({ item, to: { planned_cost } }),
    setPaid: (item, actual_cost) => mutate({ item, to: { status: 'purchased', actual_cost } }),
    remove: (item) => mutate({ item, to: null }),
  }));
  const rows = trip.items.map(
    (item): TripItemRowProps => ({
      item,
      stored: stored.items.find(({ id }) => id === item.id) ?? item,
      actions,
    }),
  );
  return { trip, rows, failures, allSaved };
}
