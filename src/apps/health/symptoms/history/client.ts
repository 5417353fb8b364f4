import { useState } from 'react';
import { keptWrite } from '#/api/keptWrites.ts';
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

const saveHistoryRange = keptWrite(
  'symptoms/history-range',
  ({ uuid, history_range }: Pick<Symptom, 'uuid' | 'history_range'>) =>
    tellHealth('PUT', serverPath`/symptoms/${uuid}/history-range`, { history_range }),
);

/** The range selected here applies at once, even if it can't be saved for the symptom. */
export function useSaveHistoryRange(symptom: Symptom | undefined) {
  const [chosen, setChosen] = useState<HistoryRange>();
  const uuid = symptom?.uuid ?? '';
  const saving = useHealthMutation(saveHistoryRange, { scope: `history-range-${uuid}` });
  return {
    range: chosen ?? symptom?.history_range ?? '6m',
    saving,
    select: (range: HistoryRange) => {
      setChosen(range);
      saving.mutate({ uuid, history_range: range });
    },
  };
}
