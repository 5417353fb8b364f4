import { screensHaveHeard } from '#/api/appData.ts';
import { endingField } from '#/ui/kit/endingField.ts';
import { useStableCallback } from '#/ui/kit/useStableCallback.ts';
import { type TripStep, useTakeTripStep } from './client.ts';
import { isTripItemDone, type ShoppingTrip } from './records.ts';

/** Starts, completes and cancels a list. `onItemsOpen` asks before completing one with unticked items. */
export function useTripSteps(trip: ShoppingTrip, onItemsOpen: () => void, onTaken: () => void) {
  const taking = useTakeTripStep(trip, onTaken);
  const start = (step: 'start' | 'complete') => {
    if (step === 'complete' && !trip.items.every(isTripItemDone)) onItemsOpen();
    else taking.mutate(step);
  };
  const startLatest = useStableCallback(start);
  return {
    write: taking,
    /** Props for a button that first lets the price field save that its press leaves. */
    button: (step: 'start' | 'complete') => ({
      loading: taking.isPending,
      ...endingField(() => void screensHaveHeard().then(() => startLatest(step))),
    }),
    take: (step: TripStep) => taking.mutate(step),
  };
}
