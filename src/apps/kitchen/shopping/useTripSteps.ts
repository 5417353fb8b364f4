import { useIsShown, useWrite } from '#/api/appData.ts';
import { endingField } from '#/ui/kit/endingField.ts';
import { type TripStep, useTakeTripStep } from './client.ts';
import { isTripItemDone, type ShoppingTrip } from './records.ts';

export interface TripStepsOptions {
  /** Resolves to the list once all changes to its items have been sent. */
  settle: () => Promise<ShoppingTrip>;
  /** Called if "Complete" finds items that are neither bought nor skipped. */
  onItemsOpen: () => void;
  onTaken: () => void;
}

/** Starts, completes and cancels a trip. */
export function useTripSteps(
  { id, name }: ShoppingTrip,
  { settle, onItemsOpen, onTaken }: TripStepsOptions,
) {
  const isShown = useIsShown();
  const taking = useTakeTripStep(id, onTaken);
  const checking = useWrite(
    async (step: 'start' | 'complete') => {
      const { items } = await settle();
      const isOpen = step === 'complete' && !items.every(isTripItemDone);
      if (isOpen && !isShown.current) throw new Error('Some of its items are not ticked.');
      if (isOpen) onItemsOpen();
      else taking.mutate(step);
    },
    {
      changes: [],
      failedAfterLeaving: (step) => ({ message: `Could not ${step} the list ${name}.` }),
    },
  );

  const isPending = checking.isPending || taking.isPending;

  return {
    isPending,
    writes: [checking, taking],
    forgetFailure: () => {
      checking.reset();
      taking.reset();
    },
    /** Props for a button that waits for pending ticks and inputs first, then acts on the updated list. */
    button: (step: 'start' | 'complete') => ({
      loading: isPending,
      ...endingField(() => {
        taking.reset();
        checking.mutate(step);
      }),
    }),
    take: (step: TripStep) => taking.mutate(step),
  };
}
