/*
 * Asks for confirmation before a trip is completed with open items, cancelled or deleted. The
 * first two send their step through the steps object they are given, and close in its callback.
 * Deleting has its own mutation and leaves the trip's page instead of closing.
 */
import { useNavigate } from 'react-router';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { useDeleteTrip } from './client.ts';
import { type ShoppingTrip, tripProgress } from './records.ts';
import type { useTripSteps } from './useTripSteps.ts';

interface QuestionProps {
  trip: ShoppingTrip;
  steps: ReturnType<typeof useTripSteps>;
  onClose: () => void;
}

/**
 * The confirm button calls take directly, which sends the step without checking for open items
 * again; otherwise the answer would only raise the same question.
 */
export function CompleteTripDialog({ trip, steps, onClose }: QuestionProps) {
  const { done, total } = tripProgress(trip);
  // Skipped and missing items count as done, so 8 items with 7 done leave 1 and the sentence uses
  // "is" and "it".
  const [is, it] = total - done === 1 ? ['is', 'it'] : ['are', 'they'];
  return (
    <ConfirmDialog
      title="Finish with items unticked?"
      confirmLabel="Complete anyway"
      cancelLabel="Keep it"
      saving={steps.saving}
      onConfirm={() => steps.take('complete', onClose)}
      onClose={onClose}
    >
      {plural(total - done, 'item')} {is} not ticked as bought, so {it} will not be added to stock.
    </ConfirmDialog>
  );
}

export function CancelTripDialog({ steps, onClose }: Omit<QuestionProps, 'trip'>) {
  return (
    <ConfirmDialog
      title="Cancel this trip?"
      confirmLabel="Cancel trip"
      cancelLabel="Keep it"
      saving={steps.saving}
      onConfirm={() => steps.take('cancel', onClose)}
      onClose={onClose}
    >
      The list is kept in past trips. Nothing is added to stock or spending.
    </ConfirmDialog>
  );
}

export function DeleteTripDialog({ trip, onClose }: Omit<QuestionProps, 'steps'>) {
  const navigate = useNavigate();
  const deleting = useDeleteTrip(trip.id);
  // Replaces the history entry, so that going back doesn't lead to the page of a deleted list.
  const leave = () => navigate('/grocery/shopping', { replace: true });
  return (
    <ConfirmDialog
      title={`Delete ${trip.name}?`}
      confirmLabel="Delete list"
      cancelLabel="Keep it"
      saving={deleting}
      failureText="It could not be deleted."
      onConfirm={() => deleting.mutate(undefined, leave)}
      onClose={onClose}
    >
      {trip.status === 'completed'
        ? 'The list and its items are removed and its spending no longer counts in the budget. Food already added to stock stays.'
        : 'The list and its items are removed.'}
    </ConfirmDialog>
  );
}
