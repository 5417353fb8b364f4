import { useState } from 'react';
import { useStableCallback } from '#/ui/kit/useStableCallback.ts';
import { useTripItemWrites } from './client.ts';
import {
  isOpenTrip,
  type ShoppingTrip,
  type TripItem,
  type TripItemChange,
  type TripItemStatus,
} from './records.ts';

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
  /** Why its last change failed. */
  failure: unknown;
  actions: TripItemActions;
}

interface FailedChange {
  /** The item's name. */
  name: string;
  error: unknown;
}

/** The actions for a list's items, and the failed ones. */
export function useTripItemActions(stored: ShoppingTrip) {
  const writes = useTripItemWrites(stored);
  const latest = useStableCallback(() => writes);
  const [failures, setFailures] = useState<Record<string, FailedChange | undefined>>({});
  /** The items whose failed change hasn't stopped a step of the trip yet. */
  const [unheeded] = useState(() => new Set<string>());

  const [actions] = useState((): TripItemActions => {
    const follow = ({ id, ingredient_name: name }: TripItem, write: Promise<unknown>) => {
      unheeded.delete(id);
      setFailures((all) => (all[id] ? { ...all, [id]: undefined } : all));
      write.catch((error) => {
        unheeded.add(id);
        setFailures((all) => ({ ...all, [id]: { name, error } }));
      });
    };
    const change = (item: TripItem, to: TripItemChange) =>
      follow(item, latest().change(item.id, to));
    return {
      setStatus: (item, status) => change(item, { status }),
      setPlanned: (item, planned_cost) => change(item, { status: item.status, planned_cost }),
      setPaid: (item, actual_cost) => change(item, { status: 'purchased', actual_cost }),
      remove: (item) => follow(item, latest().remove(item.id)),
    };
  });

  const trip = writes.shown;
  const hasRow = (id: string) => isOpenTrip(trip) && trip.items.some((item) => item.id === id);

  return {
    /** Includes pending changes. */
    trip,
    /** Failed changes without a row to show them: another device has ended the list or removed the item. */
    lost: Object.entries(failures).flatMap(([id, failed]) => (failed && !hasRow(id) ? failed : [])),
    rows: trip.items.map(
      (item): TripItemRowProps => ({
        item,
        stored: stored.items.find(({ id }) => id === item.id) ?? item,
        failure: failures[item.id]?.error,
        actions,
      }),
    ),
    /** Resolves to the list after all its changes. A failed change makes it reject, but only once. */
    settle: async (): Promise<ShoppingTrip> => {
      const trip = await writes.readAfterThem();
      const hasFailed = unheeded.size > 0;
      unheeded.clear();
      if (hasFailed)
        throw new Error('A change to this list was not saved. Check it, then try again.');
      return trip;
    },
  };
}
