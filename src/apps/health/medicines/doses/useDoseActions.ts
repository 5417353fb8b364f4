import { useMemo } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { pressNow } from '../../press.ts';
import { useTurnDose } from '../client.ts';
import { medicineErrorText } from '../medicineErrorText.ts';
import type { MedicineDose } from '../records.ts';
import { doseKey } from './doseStates.ts';

export interface DoseActions {
  take: (dose: MedicineDose) => void;
  undo: (dose: MedicineDose) => void;
  pending: boolean;
  /** Whether its switch is on. While a change is being saved, this is the new position. */
  isOn: (dose: MedicineDose) => boolean;
}

const failedText = 'Could not save the dose. Try again.';

export function useDoseActions(): DoseActions {
  const toast = useToast();
  const turning = useTurnDose();
  useFailureText(turning, failedText);
  const { mutateAsync, isPending, variables } = turning;
  const underWay = isPending ? variables : undefined;
  return useMemo(() => {
    const turn = (dose: MedicineDose, on: boolean) =>
      mutateAsync({ dose, on, press: pressNow() }).catch((failure: unknown) =>
        toast(medicineErrorText(failure, failedText)),
      );
    return {
      take: (dose) => void turn(dose, true),
      undo: (dose) => void (dose.uuid && turn(dose, false)),
      pending: underWay !== undefined,
      isOn: (dose) =>
        underWay && doseKey(underWay.dose) === doseKey(dose)
          ? underWay.on
          : dose.status === 'taken',
    };
  }, [mutateAsync, toast, underWay]);
}
