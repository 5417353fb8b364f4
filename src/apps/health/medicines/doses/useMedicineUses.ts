import { useQueries } from '@tanstack/react-query';
import { useHealthDay, useHealthUserId } from '../../client.ts';
import type { HealthDay } from '../../records.ts';
import { remedyUsesQuery, symptomRemediesQuery } from '../../remedies/client.ts';
import type { Remedy, RemedyUse } from '../../remedies/records.ts';
import { useToday } from '../../useToday.ts';

export interface MedicineUseMatch {
  symptom: HealthDay['symptoms'][number];
  remedy: Remedy;
  uses: RemedyUse[];
}

export type MedicineUses = ReturnType<typeof useMedicineUses>;

/** The symptoms that a medicine is a remedy of, with what each has recorded of it. */
export function useMedicineUses(medicineUuid: string) {
  const userId = useHealthUserId();
  const day = useHealthDay(useToday());
  const symptoms = day.data?.symptoms ?? [];
  const remedies = useQueries({
    queries: symptoms.map(({ uuid }) => symptomRemediesQuery(userId, uuid)),
    combine: whenAllAreRead<Remedy[]>,
  });
  const uses = useQueries({
    queries: symptoms.map(({ uuid }) => remedyUsesQuery(userId, uuid)),
    combine: whenAllAreRead<RemedyUse[]>,
  });
  const matches = symptoms.flatMap((symptom, index): MedicineUseMatch[] => {
    const remedy = remedies.lists[index]?.find((own) => own.medicine_uuid === medicineUuid);
    if (!remedy) return [];
    const all = uses.lists[index] ?? [];
    return [{ symptom, remedy, uses: all.filter((use) => use.remedy_uuid === remedy.uuid) }];
  });
  return {
    matches,
    /** Until then it is not known which doses stand for a use. */
    ready: day.isSuccess && remedies.ready && uses.ready,
    error: day.isError || remedies.error || uses.error,
  };
}

type Read<List> = { data: List | undefined } & Record<
  'isSuccess' | 'isFetching' | 'isError',
  boolean
>;

function whenAllAreRead<List>(reads: Read<List>[]) {
  return {
    lists: reads.map(({ data }) => data),
    ready: reads.every(({ isSuccess, isFetching }) => isSuccess && !isFetching),
    error: reads.some(({ isError }) => isError),
  };
}
