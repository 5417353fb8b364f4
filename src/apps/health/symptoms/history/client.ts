/*
 * Reads a symptom's history for a range ending on a given day, and saves which range was chosen.
 * Both hooks are used together: the range returned by one is what the other asks for.
 */
import { change } from '#/api/calls.ts';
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
  const saving = useHealthSave(
    (history_range: HistoryRange) => {
      const read = healthUrl(serverPath`/symptoms/${symptom?.uuid ?? ''}`);
      const to = { history_range };
      // `range` is declared further down, which works because this function only runs after the
      // hook has finished.
      const from = { history_range: range };
      return change({ url: `${read}/history-range`, method: 'PUT', read, data: to, from, to });
    },
    { scope: symptomsScope },
  );
  // The latest choice wins over the stored one, and six months applies until the symptom has
  // loaded.
  const range: HistoryRange = saving.variables ?? symptom?.history_range ?? '6m';
  return { range, saving };
}
