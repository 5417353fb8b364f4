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

/** Starts, completes and cancels a list. */
export function useTripSteps(trip: ShoppingTrip, options: TripStepsOptions) {
  const [isWaiting, setWaiting] = useState(false);
  const saving = useTakeTripStep(trip);
  // Also without a network, and after a reload: a list ends only once.
  const isEnding = saving.isPending && saving.variables !== 'start';
  const take = useStableCallback((step: 'start' | 'complete') => {
    if (step === 'complete' && !trip.items.every(isTripItemDone)) options.onItemsOpen();
    else saving.mutate(step);
  });
  const takeWhenSaved = async (step: 'start' | 'complete') => {
    setWaiting(true);
    const isSaved = await savedOrSafe(options.allSaved());
    setWaiting(false);
    // Otherwise its row says why: after this step it can't be changed any more.
    if (isSaved) take(step);
  };
  return {
    saving,
    isEnding,
    isBusy: isWaiting || isEnding,
    /** Props for a button that first lets the price field save that its press leaves. */
    button: (step: 'start' | 'complete') => ({
      loading: isWaiting || isEnding,
      ...endingField(() => void takeWhenSaved(step)),
    }),
    take: saving.mutate,
  };
}
