import { useFailureText } from '#/api/failureView.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { useTurnDose } from '../client.ts';
import { medicineErrorText } from '../medicineErrorText.ts';
import type { MedicineDose } from '../records.ts';

/** Takes a dose, or takes that back. */
export type TurnDose = (dose: MedicineDose, on: boolean) => void;

const failedText = 'Could not save the dose. Try again.';

/** Several doses may be ticked one after the other, before the first one is saved. */
export function useDoseTurns(): TurnDose {
  const toast = useToast();
  const turning = useTurnDose();
  useFailureText(turning, failedText);
  return useStableCallback((dose, on) => {
    turning
      .mutateAsync({ dose, on })
      .catch((failure: unknown) => toast(medicineErrorText(failure, failedText)));
  });
}
