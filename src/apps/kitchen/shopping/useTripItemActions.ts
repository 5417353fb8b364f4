import { useRef, useState } from 'react';
import { useTripItemWrites } from './client.ts';
import type { ShoppingTrip, TripItem, TripItemStatus } from './records.ts';

export type TripItemActions = ReturnType<typeof useTripItemActions>;

/** What can be done to a list's items, and which of it failed. */
export function useTripItemActions(stored: ShoppingTrip) {
  const writes = useTripItemWrites(stored);
  const [failures, setFailures] = useState<Record<string, unknown>>({});
  // A price fails between the press that leaves its field and the end of that press, or later.
  const unheeded = useRef(new Set<string>());

  const follow = ({ id }: TripItem, write: Promise<unknown>) => {
    unheeded.current.delete(id);
    setFailures((all) => (all[id] ? { ...all, [id]: undefined } : all));
    write.catch((failure) => {
      unheeded.current.add(id);
      setFailures((all) => ({ ...all, [id]: failure }));
    });
  };

  return {
    /** With the changes that are under way. */
    trip: writes.shown,
    storedItem: (item: TripItem) => stored.items.find(({ id }) => id === item.id) ?? item,
    failureOf: (item: TripItem) => failures[item.id],
    setStatus: (item: TripItem, status: TripItemStatus) =>
      follow(item, writes.change(item.id, { status })),
    setPlanned: (item: TripItem, planned_cost: string) =>
      follow(item, writes.change(item.id, { status: item.status, planned_cost })),
    setPaid: (item: TripItem, actual_cost: string) =>
      follow(item, writes.change(item.id, { status: 'purchased', actual_cost })),
    remove: (item: TripItem) => follow(item, writes.remove(item.id)),

    /** Gives the list as read after all its changes. A failed one stops that, once. */
    settle: async (): Promise<ShoppingTrip> => {
      const trip = await writes.readAfterThem();
      const hasFailed = unheeded.current.size > 0;
      unheeded.current.clear();
      if (hasFailed)
        throw new Error('A change to this list was not saved. Check it, then try again.');
      return trip;
    },
  };
}
