import { useState } from 'react';
import { savedOrSafe, useIsBusy } from '#/api/waiting.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { endingField } from '#/ui/kit/endingField.ts';
import { type TripStep, useTakeTripStep } from './client.ts';
import { isTripItemDone, type ShoppingTrip } from './records.ts';

export interface TripStepsOptions {
  /** Resolves to whether the pending changes to its items were saved. */
  allSaved: () => Promise<boolean>;
  /** Called if "Complete" finds items that are neither bought nor skipped. */
  onItemsOpen: () => void;
  onTaken: () => void;
}

/** Starts, completes and cancels a list. */
export function useTripSteps(trip: ShoppingTrip, options: TripStepsOptions) {
  const [isWaiting, setWaiting] = useState(false);
  const taking = useTakeTripStep(trip, options.onTaken);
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
  const isPending = useIsBusy(isWaiting, taking);
  return {
    saving: taking,
    isPending,
    /** Props for a button that first lets the price field save that its press leaves. */
    button: (step: 'start' | 'complete') => ({
      loading: isPending,
      ...endingField(() => void takeWhenSaved(step)),
    }),
    take: (step: TripStep) => taking.mutate(step),
  };
}
