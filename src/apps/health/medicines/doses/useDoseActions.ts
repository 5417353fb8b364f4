import { useMemo } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { deleteDose, isApartFromDose, saveDose, useMedicineMutation } from '../client.ts';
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

interface Turn {
  dose: MedicineDose;
  on: boolean;
}

const failedText = 'Could not save the dose. Try again.';

export function useDoseActions(): DoseActions {
  const toast = useToast();
  const write = useMedicineMutation(sendTurn, {
    // All switches wait for the refetch, and a morning has many doses.
    spares: (read, { dose }) => isApartFromDose(read, dose),
    failedAfterLeaving: ({ dose }) => ({
      message: `Could not save the dose of ${dose.medicine.name}.`,
    }),
  });
  useFailureText(write, failedText);
  const { mutate, isPending, variables } = write;
  const underWay = isPending ? variables : undefined;
  return useMemo(() => {
    const turn = (sent: Turn) =>
      mutate(sent, { onError: (failure) => toast(medicineErrorText(failure, failedText)) });
    return {
      take: (dose) => turn({ dose, on: true }),
      undo: (dose) => dose.uuid && turn({ dose, on: false }),
      pending: underWay !== undefined,
      isOn: (dose) =>
        underWay && doseKey(underWay.dose) === doseKey(dose)
          ? underWay.on
          : dose.status === 'taken',
    };
  }, [mutate, toast, underWay]);
}

async function sendTurn({ dose: { uuid, medicine, day, time }, on }: Turn): Promise<unknown> {
  if (!on) return uuid && deleteDose(uuid);
  // A dose of an earlier day counts as taken at its scheduled time.
  const taken_at =
    day < toIsoDate() ? dayTimeToDate(day, time ?? '12:00').toISOString() : undefined;
  return saveDose({ medicine_uuid: medicine.uuid, day, time, taken_at });
}
