import { useLayoutEffect, useRef, useState } from 'react';
import { useTripItemWrites } from './client.ts';
import type { ShoppingTrip, TripItem, TripItemChange, TripItemStatus } from './records.ts';

/** The same at every drawing, so that a tick draws only its own row. */
export interface TripItemActions {
  setStatus: (item: TripItem, status: TripItemStatus) => void;
  setPlanned: (item: TripItem, price: string) => void;
  /** Also marks it as bought. */
  setPaid: (item: TripItem, price: string) => void;
  remove: (item: TripItem) => void;
}

export interface TripItemRowProps {
  /** With the changes that are under way. */
  item: TripItem;
  /** As the server has it. */
  stored: TripItem;
  /** Of its last change. */
  failure: unknown;
  actions: TripItemActions;
}

/** What can be done to a list's items, and which of it failed. */
export function useTripItemActions(stored: ShoppingTrip) {
  const writes = useTripItemWrites(stored);
  const latest = useRef(writes);
  useLayoutEffect(() => {
    latest.current = writes;
  });
  const [failures, setFailures] = useState<Record<string, unknown>>({});
  /** The items whose failure has not stopped a step yet. */
  const [unheeded] = useState(() => new Set<string>());

  const [actions] = useState((): TripItemActions => {
    const follow = ({ id }: TripItem, write: Promise<unknown>) => {
      unheeded.delete(id);
      setFailures((all) => (all[id] ? { ...all, [id]: undefined } : all));
      write.catch((failure) => {
        unheeded.add(id);
        setFailures((all) => ({ ...all, [id]: failure }));
      });
    };
    const change = (item: TripItem, to: TripItemChange) =>
      follow(item, latest.current.change(item.id, to));
    return {
      setStatus: (item, status) => change(item, { status }),
      setPlanned: (item, planned_cost) => change(item, { status: item.status, planned_cost }),
      setPaid: (item, actual_cost) => change(item, { status: 'purchased', actual_cost }),
      remove: (item) => follow(item, latest.current.remove(item.id)),
    };
  });

  return {
    /** With the changes that are under way. */
    trip: writes.shown,
    rows: writes.shown.items.map(
      (item): TripItemRowProps => ({
        item,
        stored: stored.items.find(({ id }) => id === item.id) ?? item,
        failure: failures[item.id],
        actions,
      }),
    ),
    /** Gives the list as read after all its changes. A failed one stops that, once. */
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
