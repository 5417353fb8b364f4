import { useMutation } from '@tanstack/react-query';
import type { MouseEvent } from 'react';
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

  const isPending = checking.isPending || taking.isPending;

  return {
    isPending,
    error: checking.error ?? taking.error,
    /** The step that was last sent to the server. */
    sent: taking.variables,
    /** For a button that waits for what was ticked and typed, and decides on the list as it is then. */
    button: (step: 'start' | 'complete') => ({
      loading: isPending,
      // Leaving a price saves it, which can move this button away before the press has ended.
      onMouseDown: (event: MouseEvent) => event.preventDefault(),
      onClick: (event: MouseEvent<HTMLElement>) => {
        event.currentTarget.focus();
        taking.reset();
        checking.mutate(step);
      },
    }),
    take: (step: TripStep) => {
      checking.reset();
      taking.mutate(step);
    },
  };
}
