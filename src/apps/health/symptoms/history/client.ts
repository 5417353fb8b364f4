import { useState } from 'react';
import { serverPath } from '#/api/serverPath.ts';
import { inZone, tellHealth, useHealthMutation, useHealthQuery } from '../../client.ts';
import type { Symptom } from '../../records.ts';
import { type HistoryRange, historyRangeStart, type SymptomHistory } from './records.ts';

export function useSymptomHistory(
  uuid: string | undefined,
  range: HistoryRange,
  to: string,
  place?: string,
) {
  return useHealthQuery<SymptomHistory>(uuid ? serverPath`/symptoms/${uuid}/history` : null, {
    from: historyRangeStart(range, to),
    to,
    ...inZone(),
    place,
  });
}

/** The range chosen here holds at once, also when the symptom fails to remember it. */
export function useSaveHistoryRange(symptom: Symptom | undefined) {
  const [chosen, setChosen] = useState<HistoryRange>();
  const uuid = symptom?.uuid ?? '';
  const saving = useHealthMutation(
    (history_range: HistoryRange) =>
      tellHealth('PUT', serverPath`/symptoms/${uuid}/history-range`, { history_range }),
    { scope: `history-range-${uuid}` },
  );
  return {
    range: chosen ?? symptom?.history_range ?? '6m',
    error: saving.error,
    select: (range: HistoryRange) => {
      setChosen(range);
      saving.mutate(range);
    },
  };
}
