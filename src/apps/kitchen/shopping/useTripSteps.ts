import { useState } from 'react';
import { savedOrSafe } from '#/api/waiting.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { endingField } from '#/ui/kit/endingField.ts';
import { useTakeTripStep } from './client.ts';
import { isTripItemDone, type ShoppingTrip } from './records.ts';

export interface TripStepsOptions {
  /** Resolves to whether the pending changes to its items were saved. */
  allSaved: () => Promise<boolean>;
  /** Called if "Complete" finds items that are neither bought nor skipped. */
  onItemsOpen: () => void;
}

/** Starts, completes and cancels a list. `trip` is the list after its last step. */
export function useTripSteps(shown: ShoppingTrip, options: TripStepsOptions) {
  const [isWaiting, setWaiting] = useState(false);
  const taking = useTakeTripStep(shown);
  const trip = taking.shown;
  const take = useStableCallback((step: 'start' | 'complete') => {
    if (step === 'complete' && !trip.items.every(isTripItemDone)) options.onItemsOpen();
    else taking.mutate(step);
  });
  const takeWhenSaved = async (step: 'start' | 'complete') => {
    setWaiting(true);
    const isSaved = await savedOrSafe(options.allSaved());
    setWaiting(false);
    // Otherwise its row says why: after this step it can't be changed any more.
    if (isSaved) take(step);
  };
  return {
    trip,
    saving: taking,
    isWaiting,
    /** Props for a button that first lets the price field save that its press leaves. */
    button: (step: 'start' | 'complete') => ({
      loading: isWaiting,
      ...endingField(() => void takeWhenSaved(step)),
    }),
    take: taking.mutate,
  };
}
