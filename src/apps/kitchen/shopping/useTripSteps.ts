import { useMutation } from '@tanstack/react-query';
import { type TripStep, useTakeTripStep } from './client.ts';
import { isTripItemDone, type ShoppingTrip } from './records.ts';

export interface TripStepsOptions {
  /** Gives the list once the changes of its items are through. */
  settle: () => Promise<ShoppingTrip>;
  /** "Complete" met items that are neither bought nor passed over. */
  onItemsOpen: () => void;
  onTaken: () => void;
}

/** Starts, completes and cancels a trip. */
export function useTripSteps(id: string, { settle, onItemsOpen, onTaken }: TripStepsOptions) {
  const taking = useTakeTripStep(id, onTaken);
  const checking = useMutation({
    mutationFn: async (step: 'start' | 'complete') => {
      const { items } = await settle();
      if (step === 'complete' && !items.every(isTripItemDone)) onItemsOpen();
      else taking.mutate(step);
    },
  });

  return {
    isPending: checking.isPending || taking.isPending,
    error: checking.error ?? taking.error,
    /** Waits for what was ticked and typed, and decides on the list as it is then. */
    takeChecked: (step: 'start' | 'complete') => {
      // A press on a phone's button may leave the keyboard in a price, which is saved when left.
      if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
      taking.reset();
      checking.mutate(step);
    },
    take: (step: TripStep) => {
      checking.reset();
      taking.mutate(step);
    },
  };
}
