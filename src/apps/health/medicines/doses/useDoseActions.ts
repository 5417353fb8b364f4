/*
 * Gives dose rows a switch that moves at once, before the server has answered. Saves under way are
 * read from the shared list of saves and laid over the stored status, so `isOn` also reflects a
 * turn that was started elsewhere.
 */
import { useMemo } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { type Save, useSaves } from '#/api/saves.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { type DoseTurn, useTurnDose } from '../client.ts';
import { medicineErrorText } from '../medicineErrorText.ts';
import type { MedicineDose } from '../records.ts';
import { doseKey } from './doseStates.ts';

export interface DoseActions {
  turn: (dose: MedicineDose, on: boolean) => void;
  /** Whether its switch is on. While that is being saved, this is the new position. */
  isOn: (dose: MedicineDose) => boolean;
}

const failedText = 'Could not save the dose. Try again.';

/** Several doses may be ticked one after the other, before the first one is saved. */
export function useDoseActions(): DoseActions {
  const toast = useToast();
  const turning = useTurnDose();
  useFailureText(turning, failedText);
  const { mutateAsync } = turning;
  // The filter and `flatMap` build new arrays on every render. As text they compare by value, so
  // the memo below gives out the same actions until a save starts or ends.
  const underWay = JSON.stringify(useSaves((save) => turnOf(save).length > 0).flatMap(turnOf));
  return useMemo(() => {
    // If a dose has two saves under way, the later one in the list wins, because a `Map` keeps the
    // last value for a key.
    const turns = new Map<string, boolean>(JSON.parse(underWay));
    return {
      turn: (dose, on) => {
        mutateAsync({ dose, on }).catch((failure: unknown) =>
          toast(medicineErrorText(failure, failedText)),
        );
      },
      // `??` lets a saved-for `false` win over a stored "taken". With `||` a dose being taken back
      // would jump to on again.
      isOn: (dose) => turns.get(doseKey(dose)) ?? dose.status === 'taken',
    };
  }, [mutateAsync, toast, underWay]);
}

/**
 * Returns a list so that it can serve both as the filter and as the mapper. The variables may
 * belong to another kind of save, hence the checks, and `on` is compared with undefined so that
 * `false` still counts.
 */
function turnOf({ state: { status, variables } }: Save): [key: string, on: boolean][] {
  const { dose, on } = (variables ?? {}) as Partial<DoseTurn>;
  return status === 'pending' && dose && on !== undefined ? [[doseKey(dose), on]] : [];
}
