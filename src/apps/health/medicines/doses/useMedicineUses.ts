/*
 * Links medicines to the symptoms they are remedies for, and to the recorded uses of those
 * remedies. The day's symptoms come first, then two queries for each symptom, started a few per
 * frame so that a long list doesn't send them all at once. The results are combined with changes
 * that are still on their way, and `matchesOf` answers for one medicine at a time. The lists are
 * paired by position, so symptoms, remedies and uses must keep the same order.
 */
import { useQueries } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import { healthUrl, symptomsScope, useHealthDay } from '../../client.ts';
import type { HealthDay } from '../../records.ts';
import { remedyUsesQuery, symptomRemediesQuery } from '../../remedies/client.ts';
import type { Remedy, RemedyUse } from '../../remedies/records.ts';

export interface MedicineUseMatch {
  symptom: HealthDay['symptoms'][number];
  remedy: Remedy;
  uses: RemedyUse[];
}

export type MedicineUses = ReturnType<typeof useMedicineUses>;

const symptomsPerFrame = 2;

/** Finds which symptoms the medicines are remedies for, and their recorded uses, once for a whole list. */
export function useMedicineUses() {
  const day = useHealthDay(useToday());
  const events = useOnTheirWay(healthUrl('/events'));
  const { everywhere } = useOnTheirWay(symptomsScope);
  const symptoms = day.data?.symptoms;
  // Five symptoms need 3 frames, which ask for 2, then 4, then all 5. With no symptoms, or before
  // the day is read, there are 0 frames.
  const frames = Math.ceil((symptoms?.length ?? 0) / symptomsPerFrame);
  const frame = useFrameByFrame(frames);
  const asked = symptoms?.slice(0, frame * symptomsPerFrame) ?? [];
  // `combine` gets a function from module level. An inline one would be new on every render, and
  // the query library would have to combine again each time.
  const remedies = useQueries({
    queries: asked.map(({ uuid }) => symptomRemediesQuery(uuid)),
    combine: whenAllAreRead<Remedy[]>,
  });
  const uses = useQueries({
    queries: asked.map(({ uuid }) => remedyUsesQuery(uuid)),
    combine: whenAllAreRead<RemedyUse[]>,
  });
  // Until then it is unknown which doses are also uses of a remedy.
  const isKnown = day.data !== undefined && frame === frames && remedies.isKnown && uses.isKnown;
  // Stricter than `isKnown`: a refetch in the background clears it even though the old lists can
  // still be used.
  const ready = isKnown && !remedies.isFetching && !uses.isFetching;
  const error = day.isError || remedies.error || uses.error;
  return useMemo(() => {
    // An episode that has just ended takes no more uses.
    const known = events.everywhere(symptoms ?? []);
    const lists = everywhere(uses.lists);
    const matchesOf = (medicineUuid: string) =>
      known.flatMap((symptom, index): MedicineUseMatch[] => {
        // A symptom that hasn't been asked about yet has no list here and is left out like one
        // without a matching remedy. Callers tell the two apart by `isKnown`.
        const remedy = remedies.lists[index]?.find((own) => own.medicine_uuid === medicineUuid);
        if (!remedy) return [];
        // The remedies can arrive before the uses, and then the match has an empty `uses`.
        const all = lists[index] ?? [];
        return [{ symptom, remedy, uses: all.filter((use) => use.remedy_uuid === remedy.uuid) }];
      });
    return { matchesOf, isKnown, ready, error };
  }, [symptoms, remedies.lists, uses.lists, events, everywhere, isKnown, ready, error]);
}

type Read<List> = { data: List | undefined } & Record<'isFetching' | 'isError', boolean>;

function whenAllAreRead<List>(reads: Read<List>[]) {
  return {
    lists: reads.map(({ data }) => data),
    isKnown: reads.every(({ data }) => data !== undefined),
    isFetching: reads.some(({ isFetching }) => isFetching),
    error: reads.some(({ isError }) => isError),
  };
}
