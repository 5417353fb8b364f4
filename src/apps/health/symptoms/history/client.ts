import { useState } from 'react';
import { setValues } from '#/api/calls.ts';
import { setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { healthUrl, inZone, symptomsScope, useHealthQuery, useHealthSave } from '../../client.ts';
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

/** The range selected here applies at once, even if it can't be saved for the symptom. */
export function useSaveHistoryRange(symptom: Symptom | undefined) {
  const [chosen, setChosen] = useState<HistoryRange>();
  const saving = useHealthSave(
    (history_range: HistoryRange) => {
      const about = healthUrl(serverPath`/symptoms/${symptom?.uuid ?? ''}`);
      const call = setValues('PUT', `${about}/history-range`, { history_range });
      return setting({ ...call, about }, ['history_range']);
    },
    { scope: symptomsScope },
  );
  return {
    range: chosen ?? symptom?.history_range ?? '6m',
    saving,
    select: (range: HistoryRange) => {
      setChosen(range);
      saving.mutate(range);
    },
  };
}
